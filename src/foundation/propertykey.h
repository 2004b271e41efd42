// How a property of the open valuation is named in views, notices and the selection. Never by its position among
// the loaded sheets, which changes with each load.
#pragma once

#include <QHashFunctions>

enum class PropertyKind : quint8 {
    Parcel = 0,
    Building = 1,
    Unit = 2,
    BuildingRight = 3,
    OldParcel = 4, // of the simplified register

    // A whole ownership sheet
    SheetSubject = 10, // seen as its valued properties
    SheetRights = 11,  // seen with its legal relations
    Sheet = 15,
    None = 16,
};

struct PropertyKey {
    quint32 territory = 0; // code of the cadastral area
    quint32 sheet = 0;     // number of the ownership sheet
    PropertyKind kind = PropertyKind::None;
    quint64 id = 0; // the cadastre's id of the item, 0 for a whole sheet

    bool isItem() const { return kind <= PropertyKind::OldParcel; }
    bool isSet() const { return kind != PropertyKind::None; }
    bool operator==(const PropertyKey &) const = default;
};

inline size_t qHash(const PropertyKey &key, size_t seed = 0)
{
    return qHashMulti(seed, key.territory, key.sheet, int(key.kind), key.id);
}
