// Which properties of the loaded sheets have solar data, and what the user thinks of their roofs.
#pragma once

#include "valuation/open/loadedsheets.h"

class Progress2;

// The building that a property's solar file belongs to: itself, the one that is part of a parcel, or that of a building
// right; one without an id when there is none.
const KN_StavbaBase &solarBuildingOf(const PropertyPointer &property);

// Notes it on all parcels, buildings and building rights, as far as there is a file; without one a note stays as it is.
// A job shows how far this is on its second bar, and has the result in its log.
void LoadSolarFlags(const LoadedSheets &sheets, const QString &solarFolder, Progress2 *job = nullptr);

// Lets it happen whenever the sheets of a valuation with the solar assessment are loaded.
void addSolarLoadStep();
