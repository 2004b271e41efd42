// What a recorded sale tells as a comparable.
#pragma once

#include "analysis/comparable.h"

// Fills in source, category, place, price, area and description. A sale of several flats, or of buildings with units,
// has no unit price, and gives nothing but the source.
void fillFromSale(PorovnavaciDB &db, const KN_CenovyUdaj &sale);
