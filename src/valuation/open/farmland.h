// The valued agricultural land, summed up for its prices.
#pragma once

#include "valuation/open/loadedsheets.h"
#include "valuation/prices.h"

// Arable land, hop fields, vineyards, gardens, orchards and grassland.
bool isFarmland(const KN_ParcelaBase &parcel);

// Gives each row of prices the area of its kind of land and protection class, and adds the rows that are missing. Rows
// that no valued land falls under keep their coefficient, with the area 0. The prices aren't marked as changed.
void BuildZPozemkySummary(ZemedelskePozemkyCeny &prices, const LoadedSheets &sheets);
