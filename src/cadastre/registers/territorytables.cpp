#include "cadastre/registers/territorytables.h"

#include <algorithm>
#include <numeric>

// The positions of a table's rows in another order; equal ones keep that of the table.
template <class Row, class Before> static std::vector<quint16> sorted(std::span<const Row> rows, Before before)
{
    std::vector<quint16> positions(rows.size());
    std::iota(positions.begin(), positions.end(), 0);
    std::stable_sort(positions.begin(), positions.end(),
                     [&](quint16 a, quint16 b) { return before(rows[a], rows[b]); });
    return positions;
}

// The first look-up builds its order, so that starting the program costs nothing. Each kind of row has one table.

template <class Row> const Row *TerritoryTable<Row>::find(quint32 kod) const
{
    static const auto byCode = sorted(table, [](const Row &a, const Row &b) { return a.kod < b.kod; });
    const auto at = std::lower_bound(byCode.begin(), byCode.end(), kod,
                                     [this](quint16 position, quint32 kod) { return table[position].kod < kod; });
    return at != byCode.end() && table[*at].kod == kod ? &table[*at] : nullptr;
}

template <class Row> QString TerritoryTable<Row>::name(quint32 kod) const
{
    const Row *row = find(kod);
    return row ? row->nazev : QString();
}

template <class Row> std::vector<const Row *> TerritoryTable<Row>::named(const char *nazev) const
{
    static const auto byName = sorted(table, [](const Row &a, const Row &b) { return qstricmp(a.nazev, b.nazev) < 0; });
    auto at = std::lower_bound(byName.begin(), byName.end(), nazev, [this](quint16 position, const char *nazev) {
        return qstricmp(table[position].nazev, nazev) < 0;
    });
    std::vector<const Row *> found;
    for (; at != byName.end() && qstricmp(table[*at].nazev, nazev) == 0; ++at)
        found.push_back(&table[*at]);
    return found;
}

template <class Row> quint32 TerritoryTable<Row>::codeOf(const char *nazev) const
{
    const auto found = named(nazev);
    return found.empty() ? 0 : found.front()->kod;
}

template class TerritoryTable<RegionRow>;
template class TerritoryTable<DistrictRow>;
template class TerritoryTable<MunicipalityRow>;
template class TerritoryTable<MunicipalityPartRow>;
template class TerritoryTable<CityDistrictRow>;
template class TerritoryTable<KuRow>;
