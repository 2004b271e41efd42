// An invented register for the extracts of tests/samples. Their territories lie side by side; each has streets with a
// row of plots on either side, and in its middle the parcels and buildings that its sheet names.
#pragma once

#include "cadastre/territory/ruianarea.h"

#include <QTemporaryDir>

// For as long as it lives the program's register is this one, with its outlines ready and no area loaded yet.
class SampleTerritories {
public:
    static constexpr quint32 withoutSheet = 600016; // the last of the territories

    SampleTerritories();
    ~SampleTerritories();

    // Writes the files as they lie in the cache.
    static void write(const QString &folder);
    // A place on the parcel beside the building that may stand on it.
    static geo::Point yardOf(const CUZK_RUIAN_Parcela &parcel) { return {parcel.Pos.x, parcel.Pos.y + 22}; }

private:
    QTemporaryDir cache;
};
