// Solar files for the buildings of a SampleValuation.
#pragma once

#include "portfolio/solar/solarrecord.h"
#include "valuation/open/loadedsheet.h"

#include <functional>

// The buildings of a sheet, also those that are part of its parcels.
std::vector<quint64> buildingsOn(const LV_Item &sheet);

// Writes a file with a ridged roof and thirty panels on its southern side, one of them switched off, after the record was
// changed.
void addRoof(const LV_Item &sheet, quint64 buildingId, const std::function<void(Solar_Nem &)> &change = {});
