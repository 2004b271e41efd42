#include "cadastre/registers/territory_tables.h"

#include "foundation/codelist.h"

#include <algorithm>
#include <numeric>

namespace {

// Positions of a table's rows, sorted by code and by name; equal ones keep the table's order.
struct Index {
    std::vector<quint16> byCode;
    std::vector<quint16> byName;
};

template <class Row> Index buildIndex(std::span<const Row> rows)
{
    std::vector<quint16> positions(rows.size());
    std::iota(positions.begin(), positions.end(), 0);
    Index index{positions, positions};
    std::stable_sort(index.byCode.begin(), index.byCode.end(),
                     [&](quint16 a, quint16 b) { return rows[a].kod < rows[b].kod; });
    std::stable_sort(index.byName.begin(), index.byName.end(),
                     [&](quint16 a, quint16 b) { return compareRegisterNames(rows[a].nazev, rows[b].nazev) < 0; });
    return index;
}

// Built by the first look-up, so that starting the program costs nothing.
template <class Row> const Index &indexOf(std::span<const Row> rows)
{
    static const Index index = buildIndex(rows); // each kind of row has one table
    return index;
}

} // namespace

template <class Row> const Row *TerritoryTable<Row>::find(quint32 kod) const
{
    const auto &byCode = indexOf(table).byCode;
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
    const auto &byName = indexOf(table).byName;
    auto at = std::lower_bound(byName.begin(), byName.end(), nazev, [this](quint16 position, const char *nazev) {
        return compareRegisterNames(table[position].nazev, nazev) < 0;
    });
    std::vector<const Row *> found;
    for (; at != byName.end() && sameName(table[*at].nazev, nazev); ++at)
        found.push_back(&table[*at]);
    return found;
}

template <class Row> quint32 TerritoryTable<Row>::codeOf(const char *nazev) const
{
    const auto found = named(nazev);
    return found.empty() ? 0 : found.front()->kod;
}

template class TerritoryTable<KrajRow>;
template class TerritoryTable<OkresRow>;
template class TerritoryTable<ObecRow>;
template class TerritoryTable<CastObceRow>;
template class TerritoryTable<MomcRow>;
template class TerritoryTable<KuRow>;
