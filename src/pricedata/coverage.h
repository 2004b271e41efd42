// Which months of a territory's price data the cache holds, and which are still to be bought.
#pragma once

#include "pricedata/cache.h"

#include <QDate>

#include <bitset>
#include <set>

// The office has published prices since then.
constexpr quint32 firstPriceYear = 2014;

using PriceYears = std::set<quint32>;
// From that year to the present one.
PriceYears allPriceYears(const QDate &today);

// How much of what the chosen years should have is there.
struct Coverage {
    quint32 expectedMonths = 0;  // in the present year up to two before the present one
    quint32 availableMonths = 0; // with those that have come sooner than expected
    quint32 missingMonths = 0;   // for which these don't make up
    quint32 records = 0;
};

// What the cache holds of one territory.
class CenoveUdajeCacheInfo {
public:
    CenoveUdajeCacheInfo(quint32 KU, CacheListing &cache);

    CacheTotals totals() const { return CacheTotals(ownFiles); }
    Coverage coverage(const PriceYears &years, const QDate &today) const;
    // A line for each of those years that has data: "2023 - 1 2 3       6 7 ..."
    QString FormatMonths(const PriceYears &years) const;
    // Each run of expected months that the cache lacks.
    std::vector<PriceMonths> missingMonths(const PriceYears &years, const QDate &today) const;

private:
    struct Year {
        std::bitset<13> months; // by their numbers
        quint32 records = 0;
    };
    Year dataOf(quint32 year) const;

    quint32 KU;
    std::vector<CacheFile> ownFiles;
};
