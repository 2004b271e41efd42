// The valued agricultural land, summed up for its prices.
#pragma once

#include "valuation/open/loadedsheets.h"
#include "valuation/prices.h"

#include <map>

class PosudekData;

// Arable land, hop fields, vineyards, gardens, orchards and grassland.
bool isFarmland(const KN_ParcelaBase &parcel);

// The parcel's soil qualities; what lies in none follows them as one without a code.
std::vector<KN_Bpej> soilsOfWhole(const KN_ParcelaBase &parcel, std::vector<KN_Bpej> soils);
// The parcel's square metres in each protection class that it has; those without a soil quality count as class 0.
std::map<quint32, quint32> areasByClass(const KN_ParcelaBase &parcel, const std::vector<KN_Bpej> &soils);

// Gives each row of prices the area of its kind of land and protection class, and adds the rows that are missing. Rows
// that no valued land falls under keep their coefficient, with the area 0. The prices aren't marked as changed.
void BuildZPozemkySummary(ZemedelskePozemkyCeny &prices, const LoadedSheets &sheets);
// The same for the table of a valuation. With new rows it is marked as changed, since a card follows the analysis only as
// long as its row is there. True when there are any.
bool updateFarmlandRows(PosudekData &valuation);
