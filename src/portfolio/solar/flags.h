// Which properties of the loaded sheets have solar data, and what the user thinks of their roofs.
#pragma once

#include "valuation/open/loadedsheets.h"

// The building that a property's solar file belongs to: itself, the one that is part of a parcel, or that of a building
// right; 0 without one.
quint64 solarBuildingOf(const NemPointer &property);

// Notes it on all parcels, buildings and building rights.
void LoadSolarFlags(const LoadedSheets &sheets, const QString &solarFolder);
