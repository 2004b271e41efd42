// What the tables of price records and of their properties say, cell by cell. A number that is 0 is an empty cell.
#pragma once

#include "pricedata/pricerecord.h"

enum class RecordColumn {
    Territory,
    Kind,
    Price,
    PricePerMetre,
    ParcelArea,
    Date,
    Buildings,
    Parcels,
    Units,
    BuildingRights,
    Proceeding,
    Deed,
};
QString cellText(const KN_CenovyUdaj &record, RecordColumn column);

// The first three may have two lines.
enum class PropertyColumn {
    Name,
    Use,
    Area,
    Address,
    Completion,
    Construction,
    FloorArea,
    BuiltUpArea,
    Storeys,
    Volume,
    Flats,
    Description,
};
QString cellText(const KN_CenovyUdaj_Nemovitost &property, PropertyColumn column);
