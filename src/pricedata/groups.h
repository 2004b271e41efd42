// Price records that concern the same property: what the map draws as one shape and the inspector shows together.
#pragma once

#include "pricedata/pricerecord.h"

struct PriceGroup {
    static constexpr std::size_t mostMembers = 10;
    struct Member {
        quint32 record;   // index among the records
        quint32 property; // and among its properties
        bool operator==(const Member &) const = default;
    };

    quint64 key = 0;   // the cadastre's id of the property; on the map, units go by their building's
    quint32 count = 0; // of the records, also of those beyond the members
    std::vector<Member> members;
    bool selected = false; // one of the records is

    void add(Member member);
    // That of its first member, by which the map shows it.
    const KN_CenovyUdaj_Nemovitost &firstProperty(const KN_CenoveUdaje &sales) const;
};

// The properties of the records that aren't filtered out, as far as they reach into the box: 5000 groups at most.
std::vector<PriceGroup> GroupCenoveUdajeInBox(const KN_CenoveUdaje &sales, const geo::Box &box);

// A record, then those of the candidates that sell one of its properties, or a unit in the same house, by another deed.
PriceGroup relatedSales(const KN_CenoveUdaje &sales, quint32 record, std::span<const quint32> candidates);

// The records that list a property of a territory. A sale that reaches into several is loaded as a record of the first.
PriceGroup salesOfProperty(const KN_CenoveUdaje &sales, quint32 KU, quint64 IdKN);
