// The price records that are loaded for browsing, for the map and the inspector. They belong to the UI thread.
//
// A record is named by its index, which holds until Notice::PriceRecordsReplaced: whoever keeps one forgets it then.
#pragma once

#include "pricedata/filter.h"

#include <optional>

extern KN_CenoveUdaje g_CenoveUdaje;
// The indices of those that pass the filter, in the order in which they are shown.
extern std::vector<quint32> g_CenoveUdajeShown;
extern PropertyCounts g_CenoveUdajeCounts;

// Makes them the loaded ones, all shown, and sends the notice.
void setLoadedPriceData(KN_CenoveUdaje sales);
// When a valuation is closed: forgets the loaded records and the selected places.
void ResetPriceDataSelection();

// Shows the records that pass, in one of the priceOrders. None stays selected.
void filterLoadedPriceData(const PriceFilter &filter, int order);
// The same without a filter.
void showAllLoadedPriceData(int order);
// Marks one shown record as the selected one, or none.
void selectLoadedPriceRecord(std::optional<quint32> index);
// Shown and loaded: "120 / 3400"
QString shownPriceRecordsText();
