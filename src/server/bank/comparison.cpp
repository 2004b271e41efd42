#include "analysis/analyses.h"
#include "server/bank/sections.h"

#include <cmath>
#include <numeric>

using bank::amount;
using Prices = std::vector<double>;

static double meanOf(const Prices &prices)
{
    return std::accumulate(prices.begin(), prices.end(), 0.0) / double(prices.size());
}

// The sample's standard deviation as a part of its mean; no number for fewer than two prices.
static double coefficientOfVariation(const Prices &prices)
{
    const double mean = meanOf(prices);
    double squares = 0;
    for (const double price : prices)
        squares += (price - mean) * (price - mean);
    return std::sqrt(squares / (double(prices.size()) - 1)) / mean;
}

static void writeComparable(XmlNode list, const AnalyzaItem &item)
{
    XmlNode node = list.add("Nemovitost");
    node.add("Nazev", item.db.nazev);
    node.add("Cena", amount(item.db.cena));
    node.add("Plocha", amount(item.db.vymera));
    node.add("JednotkovaCena", amount(item.db.cena_m2));
    node.add("CelkovyKoeficient", amount(item.upr.KC));
    node.add("UpravenaJednotkovaCena", amount(item.upr.cena_m2));
}

static void writeStatistics(XmlNode value, const Prices &prices, const Prices &adjusted, const DKarta_Ceny &sums)
{
    value.add("VariacniKoeficientPred", amount(coefficientOfVariation(prices)));
    value.add("VariacniKoeficientPo", amount(coefficientOfVariation(adjusted)));
    value.add("JednotkoveMnozstvi", amount(sums.PorovnavaciPlocha));
    value.add("JednotkovaCena", amount(sums.PorovnavaciHodnota / sums.PorovnavaciPlocha));
    value.add("MinJC", amount(adjusted.empty() ? 0 : std::ranges::min(adjusted)));
    value.add("AvgJC", amount(meanOf(adjusted)));
    value.add("MaxJC", amount(adjusted.empty() ? 0 : std::ranges::max(adjusted)));
}

void writeComparison(XmlNode document, const BankSource &source)
{
    const DKarta_Ceny &sums = source.currentSums;
    XmlNode value = document.add("PorovnavaciHodnota").add("StavajiciStav").add("PH");
    value.add("FCIndex", "0");

    Prices prices, adjusted;
    XmlNode comparables = value.add("SrovnatelneNemovitosti");
    for (const AnalyzaList *list : source.analyses.listsInUse(false, source.methods()))
        for (const AnalyzaItem &item : list->items) {
            writeComparable(comparables, item);
            if (!item.hasUnitPrice())
                continue;
            prices.push_back(item.db.cena_m2);
            adjusted.push_back(item.upr.cena_m2);
        }
    writeStatistics(value, prices, adjusted, sums);
    value.add("PorovnavaciHodnota", amount(sums.PorovnavaciHodnota));
}
