#include "pricedata/sorting.h"

#include <algorithm>

namespace {

// An order's code is one of these; one more takes the price of a square metre in place of the whole price.
enum Grouping { ByTerritoryAndKind = 0, ByTerritory = 10, ByKind = 20, ByPrice = 30, ByProceeding = 90 };
constexpr int perMetre = 1;

constexpr IdText orders[] = {
    {ByTerritoryAndKind, "KÚ, typ, cena"},
    {ByTerritoryAndKind + perMetre, "KÚ, typ, cena/m2"},
    {ByTerritory, "KÚ, cena"},
    {ByTerritory + perMetre, "KÚ, cena/m2"},
    {ByKind, "typ, cena"},
    {ByKind + perMetre, "typ, cena/m2"},
    {ByPrice, "cena"},
    {ByPrice + perMetre, "cena/m2"},
    {ByProceeding, "řízení"},
};

// The keys lie close together, while the records are spread over hundreds of megabytes.
template <class KeyOf> void sortBy(std::vector<quint32> &indices, const KN_CenoveUdaje &sales, KeyOf keyOf)
{
    std::vector<std::pair<decltype(keyOf(KN_CenovyUdaj())), quint32>> keys;
    keys.reserve(indices.size());
    for (const quint32 index : indices)
        keys.emplace_back(keyOf(sales.records[index]), index);
    std::ranges::sort(keys);
    std::ranges::transform(keys, indices.begin(), [](const auto &key) { return key.second; });
}

} // namespace

constinit const CodeTable priceOrders = orders;

void sortPriceRecords(std::vector<quint32> &indices, const KN_CenoveUdaje &sales, int order)
{
    if (order == ByProceeding) {
        return sortBy(indices, sales, [](const KN_CenovyUdaj &record) {
            std::array<char16_t, decltype(record.Rizeni_V)::maxLength> label = {};
            std::ranges::transform(*record.Rizeni_V, label.begin(), [](QChar c) { return c.unicode(); });
            return label;
        });
    }
    const bool byMetre = order % 10 == perMetre;
    const int grouping = order - order % 10;
    const bool byTerritory = grouping == ByTerritoryAndKind || grouping == ByTerritory;
    const bool byKind = grouping == ByTerritoryAndKind || grouping == ByKind;
    sortBy(indices, sales, [=](const KN_CenovyUdaj &record) {
        return std::tuple(byTerritory ? record.KU : 0, byKind ? record.TypCU : SaleKind::Other,
                          byMetre ? record.JednotkovaCena : double(record.cena));
    });
}
