// How much the sun shines in the country's districts.
#pragma once

#include <QtGlobal>

struct SolarRegion {
    int regionClass = 0; // 1 the least sun to 7 the most
    double factor = 1;   // of the yield
};

// By the municipality's district; class 0 where that isn't known.
SolarRegion solarRegionOf(quint32 municipality);
