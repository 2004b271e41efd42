#include "views/datacard/tabtable.h"

#include "datacard/cardcommands.h"
#include "views/datacard/areastab.h"
#include "views/datacard/incometab.h"
#include "views/datacard/informationtab.h"
#include "views/datacard/landcomparisontab.h"

namespace {

template <class Tab> CardTab *make(const CardKey &key)
{
    return new Tab(key);
}

bool costsLand(const DKartaBase &card)
{
    return card.UsesNakladovaPozemek();
}

bool comparesLand(const DKartaBase &card)
{
    const auto *building = card.as<DKartaStavba>();
    return building ? building->addsLandValue() : card.CenyRekap.UsesPorovnavaci(card.DK_Typ);
}

bool deductsLand(const DKartaBase &card)
{
    return offersLandDeduction(card, *g_Posudek.sheets);
}

bool earns(const DKartaBase &card)
{
    return card.UsesVynosova();
}

using enum CardKind;
using enum TabId;

// Tabs without a function that makes them are left out.
constexpr TabRule rules[] = {
    {Building, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},

    {Building, Energy, "PENB", nullptr, nullptr, "energy"},
    {Building, Construction, "Provedení", nullptr},
    {Building, Condition, "Tech. stav", nullptr},
    {Building, EnclosedSpace, "Prostor / Nákladová", nullptr},
    {Building, LandCost, "Nákladová pozemek", nullptr, costsLand},

    {Building, LandComparison, "Porovnávací pozemek", make<View_DKarta_Poz_Porovnavaci>, comparesLand},
    {Building, Areas, "Výměry / Porovnávací", make<View_DKarta_Vymery>},
    {Building, LandDeduction, "Odpočet pozemku", nullptr, deductsLand, "dialog-warning"},

    {Building, Income, "Výnosová", make<View_DKarta_Vynos>, earns},

    {Parcel, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
    {Parcel, LandCost, "Nákladová", nullptr, costsLand},

    {Parcel, LandComparison, "Porovnávací", make<View_DKarta_Poz_Porovnavaci>, comparesLand},
    {Parcel, Income, "Výnosová", make<View_DKarta_Vynos>, earns},

    {Unit, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
    {Unit, Energy, "PENB", nullptr, nullptr, "energy"},
    {Unit, Construction, "Provedení", nullptr},
    {Unit, Condition, "Tech. stav", nullptr},
    {Unit, Areas, "Výměry / Porovnávací", make<View_DKarta_Vymery>},
    {Unit, UnitCost, "Nákladová", nullptr},

    {Unit, Income, "Výnosová", make<View_DKarta_Vynos>, earns},

    {Unit, Accessories, "Garáže/Stání/Předzahrádky", nullptr},

    {BuildingRight, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
};

} // namespace

std::span<const TabRule> tabRules()
{
    return rules;
}
