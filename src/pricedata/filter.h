// Filtering price records by the kinds and uses of their properties.
#pragma once

#include "pricedata/pricerecord.h"

#include <bitset>

// How many properties of each use some records have. Slot 0 holds the total of its group, slot k the count of code k.
struct PropertyCounts {
    PropertyCounts() = default;
    explicit PropertyCounts(const KN_CenoveUdaje &sales);

    std::array<quint32, 40> buildings = {};
    std::array<quint32, 20> parcels = {}; // by land kind
    std::array<quint32, 12> units = {};
    quint32 buildingRights = 0;
};

// One row of the tree in which the user ticks what he wants: "rodinný dům  (12)".
struct FilterRow {
    int id;
    QString text;
    std::vector<FilterRow> children;
};
std::vector<FilterRow> filterRows(const PropertyCounts &counts);

// It wants nothing until it is told the ticked rows.
class PriceFilter {
public:
    enum Mode {
        Any, // records with a wanted property
        Only // records with no other; one of unknown use counts as another
    };
    Mode mode = Any;

    // A row with children says nothing by itself.
    void want(int rowId);
    bool passes(const KN_CenovyUdaj &record) const;
    // The one land kind of all records that pass, whose prices can then be exported; 0 when there is no such.
    quint32 exportLandKind() const;

private:
    bool wants(const KN_CenovyUdaj_Nemovitost &property) const;
    bool excludes(const KN_CenovyUdaj_Nemovitost &property) const;

    std::bitset<std::tuple_size_v<decltype(PropertyCounts::buildings)>> buildingUses;
    std::bitset<std::tuple_size_v<decltype(PropertyCounts::parcels)>> landKinds;
    std::bitset<std::tuple_size_v<decltype(PropertyCounts::units)>> unitUses;
    bool buildingRights = false;
};
