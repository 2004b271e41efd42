#include "pricedata/filter.h"

#include "cadastre/codelists.h"

#include <algorithm>
#include <bit>

using Property = KN_CenovyUdaj_Nemovitost;

// The id of a row is that of its group and its code.
enum Group { Parcels = 1000, Buildings = 2000, Units = 3000, BuildingRights = 4000 };
static constexpr int groupSize = 1000;

// ---- counts

static void count(std::span<quint32> group, quint32 code)
{
    ++group[0];
    if (code > 0 && code < group.size())
        ++group[code];
}

PropertyCounts::PropertyCounts(const KN_CenoveUdaje &sales)
{
    for (const KN_CenovyUdaj &record : sales.records)
        for (const Property &property : record.Nemovitosti) {
            if (property.typ == Property::Parcel)
                count(parcels, property.DruhPozemkuKod);
            if (property.hasBuilding())
                count(buildings, property.ZpusobVyuzitiKod);
            if (property.typ == Property::Unit)
                count(units, property.vyuziti_kod);
            buildingRights += property.typ == Property::BuildingRight;
        }
}

static FilterRow countedRow(int id, const char *name, quint32 count)
{
    return {id, QString::asprintf("%s  (%u)", name, count)};
}

static FilterRow groupRow(Group group, const char *name, const CodeList &codes, std::span<const quint32> counts)
{
    FilterRow row = countedRow(group, name, counts[0]);
    for (const CodeRow &use : codes.rows())
        if (use.code < counts.size())
            row.children.push_back(countedRow(group + int(use.code), use.name, counts[use.code]));
    return row;
}

std::vector<FilterRow> filterRows(const PropertyCounts &counts)
{
    return {groupRow(Buildings, "Stavby", ZPVYBU_Table, counts.buildings),
            groupRow(Units, "Jednotky", ZPVYJE_Table, counts.units),
            groupRow(Parcels, "Parcely", DRUPOZ_Table, counts.parcels),
            countedRow(BuildingRights, "Práva stavby", counts.buildingRights)};
}

// ---- the filter

void PriceFilter::want(int rowId)
{
    const int code = rowId % groupSize;
    const auto add = [code](auto &wanted) {
        if (code > 0 && std::size_t(code) < wanted.size())
            wanted.set(std::size_t(code));
    };
    switch (rowId - code) {
    case Parcels: add(landKinds); break;
    case Buildings: add(buildingUses); break;
    case Units: add(unitUses); break;
    case BuildingRights: buildingRights = true; break;
    }
}

// A code beyond those that can be ticked is neither wanted nor unwanted.
static bool isWanted(const auto &wanted, quint32 code)
{
    return code < wanted.size() && wanted[code];
}

static bool isUnwanted(const auto &wanted, quint32 code)
{
    return code < wanted.size() && !wanted[code];
}

bool PriceFilter::wants(const Property &property) const
{
    return (property.typ == Property::Parcel && isWanted(landKinds, property.DruhPozemkuKod))
           || (property.hasBuilding() && isWanted(buildingUses, property.ZpusobVyuzitiKod))
           || (property.typ == Property::Unit && isWanted(unitUses, property.vyuziti_kod))
           || (property.typ == Property::BuildingRight && buildingRights);
}

bool PriceFilter::excludes(const Property &property) const
{
    switch (property.typ) {
    case Property::Parcel: return isUnwanted(landKinds, property.DruhPozemkuKod);
    case Property::Building: return isUnwanted(buildingUses, property.ZpusobVyuzitiKod);
    case Property::Unit: return isUnwanted(unitUses, property.vyuziti_kod);
    case Property::BuildingRight: return !buildingRights;
    default: return false;
    }
}

bool PriceFilter::passes(const KN_CenovyUdaj &record) const
{
    if (mode == Any)
        return std::ranges::any_of(record.Nemovitosti, [this](const Property &property) { return wants(property); });
    return std::ranges::none_of(record.Nemovitosti, [this](const Property &property) { return excludes(property); });
}

quint32 PriceFilter::exportLandKind() const
{
    if (mode != Only || buildingUses.any() || unitUses.any() || landKinds.count() != 1)
        return 0;
    return quint32(std::countr_zero(landKinds.to_ulong()));
}
