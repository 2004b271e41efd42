// Prepares the map for what was chosen elsewhere: highlight, layers and the place to go to.
#pragma once

#include "map/layers/mapstate.h"

class LoadedSheets;
struct KN_Jednotka;
struct LV_Item;
struct PropertyKey;

// A property, or a sheet as its key sees it. False when there is nothing to open the map for.
bool OnShowLvItemOnMap(MapState &state, const LoadedSheets &sheets, const PropertyKey &key);

// The loaded price record with that index, or none. False while their layer is off and isn't to be switched on.
bool showPriceRecordOnMap(MapState &state, qint64 index, bool switchOn);

// Adds the unit's house and land to what stands out.
void HighlightJednotka(MapState &state, const LV_Item &sheet, const KN_Jednotka &unit, bool centre);
