// Finds parcels and buildings of one cadastral area by their numbers; for 0 none.
#pragma once

#include "cadastre/territory/ruianarea.h"

// For a stem number alone all that have it: "St. 12", "12/1", "12/3".
std::vector<const CUZK_RUIAN_Parcela *> parcelsNumbered(const CUZK_RUIAN_Manager_KU &area, const ParcelNumber &number);
// By their types, those with a house number first.
std::vector<const CUZK_RUIAN_Stavba *> buildingsNumbered(const CUZK_RUIAN_Manager_KU &area, quint32 number);

// "č.p. 12" of the building that stands on the parcel; empty without one.
QString buildingOnParcelText(const CUZK_RUIAN_Manager_KU &area, const CUZK_RUIAN_Parcela &parcel);
