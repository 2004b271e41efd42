// The building that the solar view shows. Its record outlives the view, so whoever reads solar files, or replaces them,
// first has it saved.
#pragma once

#include "portfolio/solar/solarrecord.h"

extern Solar_Nem g_SolarNem;

// Writes the record if the user has changed it. False when that failed, and the user knows.
bool SaveCurrentSolarNem();
