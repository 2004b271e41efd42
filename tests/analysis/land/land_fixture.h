// Changes the valued land of support/cards_fixture.h into such that can be checked by hand.
#pragma once

#include "foundation/bpej.h"
#include "support/cards_fixture.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"

constexpr quint32 arableLand = 2, gardenLand = 5, builtUpLand = 13;

// The first soil quality of a protection class; for class 0 one that nobody knows.
inline quint32 soilOfClass(unsigned ZPF)
{
    quint32 code = 99999;
    if (ZPF)
        for (code = 1; GetBpejProtectionClass(code) != ZPF;)
            ++code;
    return code;
}

inline KN_Parcela_Ex &parcelOf(const PropertyKey &key)
{
    return *std::get<KN_Parcela_Ex *>(g_Posudek.sheets->findProperty(key).value().property);
}

inline void reshape(const PropertyKey &key, quint32 area, std::vector<KN_Bpej> soils = {})
{
    KN_Parcela_Ex &parcel = parcelOf(key);
    parcel.VYMERA_PARCELY = area;
    parcel.BONITY_BPEJ = std::move(soils);
    if (auto *card = g_DKarty.find<DKartaParcela>({key.territory, key.id}))
        card->parcelaKN.VYMERA_PARCELY = area;
}

// A house on 200 m², a garden of 800 m² without soil qualities, and a field of 9000 m² in the classes 3 and 1. Arable
// land is worth 40 Kč a square metre and gardens 300 Kč.
inline void shapeLand(const PropertyKey &house, const PropertyKey &garden, const PropertyKey &field)
{
    reshape(house, 200);
    reshape(garden, 800);
    reshape(field, 9000, {{soilOfClass(3), 6000}, {soilOfClass(1), 3000}});
    g_Posudek.marketEvaluation->List = {{.kategorie_druh = arableLand, .cena_prumer = 40, .sales = 1},
                                        {.kategorie_druh = gardenLand, .cena_prumer = 300, .sales = 1}};
    g_Posudek.metodika->ZemedelskePozemky = true;
    g_Posudek.metodika->soucasna.Nakladova = g_Posudek.metodika->soucasna.Porovnavaci_poz = 1;
    notices::send(Notice::CardMethodsChanged);
}
