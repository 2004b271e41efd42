#include "portfolio/solar/current.h"

Solar_Nem g_SolarNem;

bool SaveCurrentSolarNem()
{
    return SaveSolarNem(g_SolarNem);
}
