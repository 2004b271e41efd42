#include "views/datacard/tabtable.h"

#include "datacard/store/cardcommands.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/accessoriestab.h"
#include "views/datacard/areastab.h"
#include "views/datacard/conditiontab.h"
#include "views/datacard/constructiontab.h"
#include "views/datacard/enclosedspacetab.h"
#include "views/datacard/energytab.h"
#include "views/datacard/incometab.h"
#include "views/datacard/informationtab.h"
#include "views/datacard/landcomparisontab.h"
#include "views/datacard/landcosttab.h"
#include "views/datacard/landdeductiontab.h"
#include "views/datacard/unitcosttab.h"

namespace {

template <class Tab> CardTab *make(const CardKey &key, QWidget *parent)
{
    return new Tab(key, parent);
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

constexpr TabRule rules[] = {
    {Building, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
    {Building, Energy, "PENB", make<View_DKarta_PENB>, nullptr, "energy"},
    {Building, Construction, "Provedení", make<View_DKarta_Provedeni>},
    {Building, Condition, "Tech. stav", make<View_DKarta_TechStav>},
    {Building, EnclosedSpace, "Prostor / Nákladová", make<View_DKarta_Prostor>},
    {Building, LandCost, "Nákladová pozemek", make<View_DKarta_Poz_Nakladova>, costsLand},
    {Building, LandComparison, "Porovnávací pozemek", make<View_DKarta_Poz_Porovnavaci>, comparesLand},
    {Building, Areas, "Výměry / Porovnávací", make<View_DKarta_Vymery>},
    {Building, LandDeduction, "Odpočet pozemku", make<View_DKarta_Poz_Odpocet>, deductsLand, "dialog-warning"},
    {Building, Income, "Výnosová", make<View_DKarta_Vynos>, earns},

    {Parcel, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
    {Parcel, LandCost, "Nákladová", make<View_DKarta_Poz_Nakladova>, costsLand},
    {Parcel, LandComparison, "Porovnávací", make<View_DKarta_Poz_Porovnavaci>, comparesLand},
    {Parcel, Income, "Výnosová", make<View_DKarta_Vynos>, earns},

    {Unit, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
    {Unit, Energy, "PENB", make<View_DKarta_PENB>, nullptr, "energy"},
    {Unit, Construction, "Provedení", make<View_DKarta_Provedeni>},
    {Unit, Condition, "Tech. stav", make<View_DKarta_TechStav>},
    {Unit, Areas, "Výměry / Porovnávací", make<View_DKarta_Vymery>},
    {Unit, UnitCost, "Nákladová", make<View_DKarta_Jedn_Nakladova>},
    {Unit, Income, "Výnosová", make<View_DKarta_Vynos>, earns},
    {Unit, Accessories, "Garáže/Stání/Předzahrádky", make<View_DKarta_Jedn_Prislusenstvi>},

    {BuildingRight, Information, "Informace", make<InformationTab>, nullptr, "documentinfo"},
};

} // namespace

std::span<const TabRule> tabRules()
{
    return rules;
}
