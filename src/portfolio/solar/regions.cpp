#include "portfolio/solar/regions.h"

#include "cadastre/registers/territorytables.h"

#include <algorithm>

namespace {
struct District {
    quint32 kod;
    int regionClass;
};
} // namespace

static constexpr District districts[] = {
    {3509, 1}, // Teplice
    {3510, 1}, // Ústí nad Labem
    {3402, 2}, // Cheb
    {3403, 2}, // Karlovy Vary
    {3409, 2}, // Sokolov
    {3501, 2}, // Česká Lípa
    {3502, 2}, // Děčín
    {3503, 2}, // Chomutov
    {3504, 2}, // Jablonec nad Nisou
    {3505, 2}, // Liberec
    {3506, 2}, // Litoměřice
    {3508, 2}, // Most
    {3608, 2}, // Semily
    {3610, 2}, // Trutnov
    {3801, 2}, // Bruntál
    {3802, 2}, // Frýdek-Místek
    {3811, 2}, // Jeseník
    {3407, 3}, // Plzeň-sever
    {3410, 3}, // Tachov
    {3507, 3}, // Louny
    {3604, 3}, // Jičín
    {3605, 3}, // Náchod
    {3607, 3}, // Rychnov nad Kněžnou
    {3803, 3}, // Karviná
    {3807, 3}, // Ostrava-město
    {3810, 3}, // Vsetín
    {3202, 4}, // Beroun
    {3203, 4}, // Kladno
    {3206, 4}, // Mělník
    {3207, 4}, // Mladá Boleslav
    {3211, 4}, // Příbram
    {3212, 4}, // Rakovník
    {3301, 4}, // České Budějovice
    {3302, 4}, // Český Krumlov
    {3303, 4}, // Jindřichův Hradec
    {3305, 4}, // Písek
    {3306, 4}, // Prachatice
    {3307, 4}, // Strakonice
    {3308, 4}, // Tábor
    {3401, 4}, // Domažlice
    {3404, 4}, // Klatovy
    {3405, 4}, // Plzeň-město
    {3406, 4}, // Plzeň-jih
    {3408, 4}, // Rokycany
    {3602, 4}, // Hradec Králové
    {3603, 4}, // Chrudim
    {3606, 4}, // Pardubice
    {3609, 4}, // Svitavy
    {3611, 4}, // Ústí nad Orlicí
    {3714, 4}, // Žďár nad Sázavou
    {3804, 4}, // Nový Jičín
    {3806, 4}, // Opava
    {3809, 4}, // Šumperk
    {9999, 4}, // Praha
    {3201, 5}, // Benešov
    {3204, 5}, // Kolín
    {3205, 5}, // Kutná Hora
    {3208, 5}, // Nymburk
    {3209, 5}, // Praha-východ
    {3210, 5}, // Praha-západ
    {3304, 5}, // Pelhřimov
    {3601, 5}, // Havlíčkův Brod
    {3701, 5}, // Blansko
    {3705, 5}, // Zlín
    {3707, 5}, // Jihlava
    {3708, 5}, // Kroměříž
    {3709, 5}, // Prostějov
    {3712, 5}, // Vyškov
    {3805, 5}, // Olomouc
    {3808, 5}, // Přerov
    {3702, 6}, // Brno-město
    {3703, 6}, // Brno-venkov
    {3710, 6}, // Třebíč
    {3711, 6}, // Uherské Hradiště
    {3704, 7}, // Břeclav
    {3706, 7}, // Hodonín
    {3713, 7}, // Znojmo
};

// By class, from 0 on.
static constexpr double factors[] = {1, 0.89, 0.92, 0.95, 0.97, 1, 1.03, 1.15};

SolarRegion solarRegionOf(quint32 municipality)
{
    const MunicipalityRow *row = OBEC_Table.find(municipality);
    const auto district = std::ranges::find(districts, row ? row->okres : 0, &District::kod);
    if (district == std::end(districts))
        return {};
    return {district->regionClass, factors[district->regionClass]};
}
