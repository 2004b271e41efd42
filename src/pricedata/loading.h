// Reading the selected price data from the cache.
#pragma once

#include "foundation/job.h"
#include "pricedata/cache.h"
#include "pricedata/pricerecord.h"
#include "pricedata/selection.h"

struct ReadPriceData {
    KN_CenoveUdaje sales;
    std::vector<CacheFile> unreadable, lackingPrices; // an earlier version has made the second ones
    QList<PriceMonths> archived;                      // from which such files can be made anew
};
// The job itself: the records of the selected years, territory by territory. A sale that lies in two files, because
// their months overlap or it reaches into two territories, comes once.
ReadPriceData LoadPriceDataJob(const PriceDataSelection &selection, Progress2 &progress);

// The command "Načíst cenové údaje": asks, runs that job and makes its records the loaded ones. True when that has
// given records to browse.
bool OnLoadPriceData(const PriceDataSelection &selection);
