// The properties in which a unit's parking places and front garden may lie, as they are offered and stored.
#pragma once

#include "cadastre/items.h"

struct AccessoryPlace {
    quint64 IdKN;
    QString text;
};

// The unit's buildings, each with its use.
std::vector<AccessoryPlace> buildingPlaces(const KN_Jednotka &unit);
// Its parcels, each with its kind and use.
std::vector<AccessoryPlace> parcelPlaces(const KN_Jednotka &unit);
