#include "pricedata/groups.h"

#include <QHash>

#include <algorithm>

using Property = KN_CenovyUdaj_Nemovitost;

void PriceGroup::add(Member member)
{
    ++count;
    if (members.size() < mostMembers)
        members.push_back(member);
}

const Property &PriceGroup::firstProperty(const KN_CenoveUdaje &sales) const
{
    return sales.records[members.front().record].Nemovitosti[members.front().property];
}

static bool reachesInto(const geo::Box &own, const geo::Box &box)
{
    return !own.isEmpty() && overlap(own, box);
}

std::vector<PriceGroup> GroupCenoveUdajeInBox(const KN_CenoveUdaje &sales, const geo::Box &box)
{
    constexpr std::size_t mostGroups = 5000;
    struct Known {
        std::size_t group;
        quint32 lastRecord;
    };
    std::vector<PriceGroup> groups;
    QHash<quint64, Known> known;
    for (quint32 r = 0; r < sales.records.size(); ++r) {
        const KN_CenovyUdaj &record = sales.records[r];
        if (record.Stav == KN_CenovyUdaj::FilteredOut || !reachesInto(record.Box, box))
            continue;
        for (quint32 p = 0; p < record.Nemovitosti.size(); ++p) {
            const Property &property = record.Nemovitosti[p];
            if (!reachesInto(property.Box, box))
                continue;
            const quint64 key =
                property.typ == Property::Unit && property.IsknBudovaId ? property.IsknBudovaId : property.IdKN;
            auto found = known.find(key);
            if (found == known.end() && groups.size() < mostGroups) {
                found = known.insert(key, {groups.size(), r});
                groups.push_back({key});
            } else if (found == known.end() || std::exchange(found->lastRecord, r) == r) {
                continue;
            }
            groups[found->group].add({r, p});
            groups[found->group].selected |= record.Stav == KN_CenovyUdaj::Selected;
        }
    }
    return groups;
}

// Adds the record by its first property that passes the test, if it has one.
template <class Test> static void addIfAny(PriceGroup &group, const KN_CenoveUdaje &sales, quint32 record, Test test)
{
    const std::vector<Property> &properties = sales.records[record].Nemovitosti;
    if (const auto found = std::ranges::find_if(properties, test); found != properties.end())
        group.add({record, quint32(found - properties.begin())});
}

static bool belongTogether(const Property &a, const Property &b)
{
    const bool inOneHouse = a.typ == Property::Unit && a.IsknBudovaId != 0 && a.IsknBudovaId == b.IsknBudovaId;
    return a.typ == b.typ && a.typ != Property::Unknown && (a.IdKN == b.IdKN || inOneHouse);
}

PriceGroup relatedSales(const KN_CenoveUdaje &sales, quint32 record, std::span<const quint32> candidates)
{
    const KN_CenovyUdaj &own = sales.records[record];
    PriceGroup group{own.mainProperty() ? own.mainProperty()->IdKN : 0};
    group.add({record, own.HlavniNem});
    const auto isSoldHereToo = [&](const Property &other) {
        return std::ranges::any_of(own.Nemovitosti, [&](const Property &mine) { return belongTogether(mine, other); });
    };
    for (const quint32 other : candidates)
        if (sales.records[other].Listina_id != own.Listina_id)
            addIfAny(group, sales, other, isSoldHereToo);
    return group;
}

PriceGroup salesOfProperty(const KN_CenoveUdaje &sales, quint32 KU, quint64 IdKN)
{
    PriceGroup group{IdKN};
    for (quint32 record = 0; record < sales.records.size(); ++record)
        if (const KN_CenovyUdaj &sale = sales.records[record]; sale.KU == KU || sale.PocetKU > 1)
            addIfAny(group, sales, record, [&](const Property &property) {
                return property.IdKN == IdKN && (sale.KU == KU || property.katuzeKod == KU);
            });
    return group;
}
