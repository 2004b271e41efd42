#include "portfolio/solar/current.h"

Solar_Nem g_SolarNem;

bool SaveCurrentSolarNem()
{
    return g_SolarNem.path.isEmpty() || !g_SolarNem.changed || SaveSolarNem(g_SolarNem);
}
