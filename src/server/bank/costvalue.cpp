#include "datacard/areas/categories.h"
#include "datacard/facts/descriptions.h"
#include "server/bank/condition.h"
#include "server/bank/energy.h"
#include "server/bank/sections.h"
#include "valuation/head.h"

using bank::addUnlessZero, bank::measure;

static void writeAreas(XmlNode node, const DKarta_Vymery &areas, double builtUpArea)
{
    if (areas.zap_plochy)
        addUnlessZero(node, "ZapocitatelnaPlocha", areas.ZapocitatelnaPlocha, measure);
    addUnlessZero(node, "UzitnaPlocha", areas.PodlahovaPlocha, measure);
    addUnlessZero(node, "PlochaBytova", areas.PlochaBytova, measure);
    addUnlessZero(node, "PlochaNebytova", areas.PlochaNebytova, measure);
    addUnlessZero(node, "ZastavenaPlocha", builtUpArea, measure);
    addUnlessZero(node, "PPHlavnichMistnosti", areas.PPHlavnichMistnosti, measure);
    addUnlessZero(node, "PPBalkon", areas.PPBalkon, measure);
    addUnlessZero(node, "PPTerasa", areas.PPTerasa, measure);
    addUnlessZero(node, "PPSklad", areas.PPSklad, measure);
    addUnlessZero(node, "PPGaraz", areas.PPGaraz, measure);
    node.add("GarazVObjektu", QString::number(areas.GarazVObjektu));
    addUnlessZero(node, "PocetStani", areas.GarazPocetStani);
}

// ---- how it is built

static void writeElements(XmlNode building, const DKarta_Provedeni &construction)
{
    XmlNode node = building.add("Vybaveni");
    for (const DKarta_Provedeni_Konstrukce &element : construction.Konstrukce) {
        if (element.Nazev.isEmpty())
            continue;
        XmlNode part = node.add("Konstrukce");
        part.add("Nazev", formerWording(element.Nazev));
        part.add("ObjemovyPodil", bank::amount(element.RozPodil));
        part.add("Popis", formerWording(element.Popis));
        if (construction.rozestavenost == DKarta_Provedeni::ByElements && element.Dokonceno != 100)
            part.add("Rozestavenost", bank::amount(element.Dokonceno));
    }
}

// The code by which an element is described, or the other one without such an element.
static quint32 descriptionOf(const DKarta_Provedeni &construction, quint32 element, quint32 missing)
{
    const auto found = std::ranges::find(construction.Konstrukce, element, &DKarta_Provedeni_Konstrukce::ID);
    return found != construction.Konstrukce.end() ? found->PopisKod : missing;
}

// The bank's kinds of construction, by the material of the walls.
static quint32 kindOfConstruction(quint32 walls)
{
    switch (walls) {
    case 1:
    case 2:
    case 3:
    case 5:
    case 10: return 1;
    case 11: return 2;
    case 4:
    case 41:
    case 42:
    case 43: return 3;
    case 6:
    case 61:
    case 62:
    case 63:
    case 64:
    case 65:
    case 66: return 5;
    default: return 6;
    }
}

static bool hasHabitableAttic(const DKarta_Vymery &areas)
{
    double area = 0;
    for (const DKarta_Vymera_Item &room : areas.Vymery)
        if (storeyKind(room.umisteni_ID) == StoreyKind::Attic && room.kategorie == category::Residential)
            area += room.vymera;
    return area != 0;
}

static void writeConstruction(XmlNode node, const DKartaStavba &card)
{
    constexpr quint32 walls = 2, heating = 24, noHeating = 99;
    writeElements(node, card.Provedeni);
    node.add("Konstrukce", QString::number(kindOfConstruction(descriptionOf(card.Provedeni, walls, 0))));
    node.add("Podkrovi", QString::number(card.Prostor.podkrovi_pocet != 0));
    node.add("ObytnePodkrovi", QString::number(hasHabitableAttic(card.Vymery)));
    node.add("Podsklepeni", QString::number(card.Prostor.PP_pocet != 0));
    node.add("Vytapeni", QString::number(descriptionOf(card.Provedeni, heating, noHeating)));
}

// ---- a building

// In whole years; 0 when it isn't known.
static quint32 ageOf(const DKartaStavba &card, const DateDMY &valuedOn)
{
    const quint32 completed = bank::yearOfCompletion(card.TechStav);
    return completed != 0 && valuedOn.year > completed ? valuedOn.year - completed : 0;
}

static void writeValue(XmlNode node, const DKartaStavba &card, const DateDMY &valuedOn)
{
    const DKarta_Ceny &prices = card.CenyRekap;
    node.add("JednotkovaCena", measure(prices.VecnaJCena));
    node.add("JednotkoveMnozstvi", measure(prices.VecnaVymera));
    node.add("Jednotka", prices.VecnaJednotka ? "m2" : "m3");
    node.add("Stari", QString::number(ageOf(card, valuedOn)));
    node.add("Opotrebeni", measure(card.TechStav.opotrebeni));
    if (prices.Dokonceno != 100)
        node.add("Rozestavenost", measure(prices.Dokonceno));
    node.add("Popis", card.Popis);
    node.add("VecnaHodnota", bank::crowns(prices.buildingCostOfShare(false)));
}

static void writeBuilding(XmlNode node, const DKartaStavba &card, const DateDMY &valuedOn)
{
    node.add("FCIndex", "0");
    node.add("LVItemIndex", QString::number(card.IdKN));
    addUnlessZero(node, "ObestavenyProstorCelkem", card.CenyRekap.obestaveny_prostor, measure);
    writeAreas(node, card.Vymery, card.CenyRekap.zplocha_1NP);
    writeConstruction(node, card);

    XmlNode state = node.add("StavBudovy");
    bank::writeYearOfCompletion(state, card.TechStav);
    bank::writeCondition(state, card.TechStav);
    bank::writeEnergyOfBuilding(node, "EnergetickaNarocnostBudovy", card.PENB);

    addUnlessZero(node, "PocetBytu", card.stavbaRUIAN.Bytu);
    addUnlessZero(node, "PocetPP", card.Prostor.PP_pocet);
    addUnlessZero(node, "PocetNP", card.Prostor.NP_pocet);
    writeValue(node, card, valuedOn);
}

// A building that is part of its parcel or of a building right has its card under the id of that.
template <class Property> static bool hasBuilding(const Property &property)
{
    if constexpr (requires { property.SOUCASTI_STAVBA; })
        return property.SOUCASTI_STAVBA.exists();
    else
        return std::same_as<Property, KN_Stavba_Ex>;
}

void writeCostValue(XmlNode document, const BankSource &source)
{
    XmlNode state = document.add("VecnaHodnota").add("StavajiciStav");
    source.forEachCard([&](const DKartaBase &card, const auto &property) {
        if (const auto *building = hasBuilding(property) ? card.as<DKartaStavba>() : nullptr)
            writeBuilding(bank::childOf(state, "Stavby").add("Stavba"), *building, source.valuation.head->ke_dni);
    });
}
