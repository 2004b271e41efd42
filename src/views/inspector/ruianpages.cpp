// What the territorial register says: of the properties of a sheet, and of places that were picked outside them.

#include "cadastre/codelists.h"
#include "cadastre/registers/buildingattributes.h"
#include "cadastre/registers/places.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/joined.h"
#include "foundation/number.h"
#include "views/inspector/blocks.h"
#include "views/inspector/pages.h"

static constexpr const char *parcelCaption = "Parcela v RUIAN", *buildingCaption = "Stavba v RUIAN";
static constexpr const char *notLoaded = "RUIAN pro toto KÚ není načtený ! (nelze ji zobrazit na mapě)";

// Null unless its records are there.
static CUZK_RUIAN_Manager::Area loadedArea(quint32 KU)
{
    const auto area = g_RuianManager.FindKU(KU);
    return area && area->loaded ? area : nullptr;
}

static void addStatus(PropertyGroup group, const QString &name, const QString &message)
{
    group.add(name, message).warn().bold();
}

// ---- how it agrees with a sheet

void AddParcelaRuianStatus(PropertyGroup parent, RuianMatch match)
{
    static constexpr IdText messages[] = {
        {int(RuianMatch::AreaNotLoaded), notLoaded},
        {int(RuianMatch::NotFound), "Parcela neexistuje v RUIAN ! (nelze ji zobrazit na mapě)"},
        {int(RuianMatch::PointOnly), "Parcela nemá geometrii / digitalizaci ! (na mapě zobrazí pouze definiční bod)"},
    };
    if (const QString message = codeText(messages, int(match)); !message.isEmpty())
        addStatus(parent.group(parcelCaption), "Mapa", message);
}

void AddStavbaRuianStatus(PropertyList &list, RuianMatch match)
{
    static constexpr IdText messages[] = {
        {int(RuianMatch::AreaNotLoaded), notLoaded},
        {int(RuianMatch::NotFound), "Stavba neexistuje v RUIAN ! (nelze ji zobrazit na mapě)"},
        {int(RuianMatch::Different), "Rozdíl LV - RUIAN v typu nebo využití stavby"},
        {int(RuianMatch::PointOnly), "Stavba nemá geometrii / digitalizaci ! (na mapě zobrazí pouze definiční bod)"},
    };
    if (const QString message = codeText(messages, int(match)); !message.isEmpty())
        addStatus(list.group(buildingCaption), "Mapa", message);
}

void AddParcelaRuianDiff(PropertyList &list, const KN_ParcelaBase &parcel, quint32 KU)
{
    const auto area = parcel.ruianMatch == RuianMatch::Different ? loadedArea(KU) : nullptr;
    const CUZK_RUIAN_Parcela *registered = area ? area->findParcel(parcel.IdKN) : nullptr;
    if (!registered)
        return;
    const auto differs = [](quint32 onSheet, quint32 inRegister) { return onSheet != 0 && onSheet != inRegister; };
    PropertyGroup group = list.group(parcelCaption);
    if (differs(parcel.VYMERA_PARCELY, registered->VYM)) {
        addArea(group, registered->VYM).warn();
        addStatus(group, "Mapa", "Parcela se na mapě zobrazí podle aktuální geometrie RUIAN !");
    }
    if (differs(parcel.DRUPOZ_KOD, registered->DRUPOZ))
        addNamed(group, "Druh", DRUPOZ_Table.name(registered->DRUPOZ)).warn();
    if (differs(parcel.ZPVYPA_KOD, registered->ZPVYPA))
        addNamed(group, "Využití", ZPVYPA_Table.name(registered->ZPVYPA)).warn();
}

// ---- building objects

static void addAddress(PropertyGroup &group, const CUZK_RUIAN_Stavba &building)
{
    if (const quint32 part = building.CastObce)
        addNamed(group, "Část obce", QString("%1  %2").arg(part).arg(CASTOBCE_Table.name(part)));
    const quint32 firstNumber = building.CislaDomovni.empty() ? 0 : building.CislaDomovni.front();
    if (firstNumber)
        group.add("Čísla dom.", building.houseNumbers(), "Čísla domovní");
    if (building.UlKod)
        addNamed(group, "Ulice",
                 *building.Ulice + unlessZero(" %1", firstNumber) + unlessZero("/%1", building.CO) + *building.COP);
}

static void addConstruction(PropertyGroup &group, const CUZK_RUIAN_Stavba &building)
{
    const auto addCode = [&group](const char *name, CodeTable table, quint32 code) {
        addKnown(group, name, code, codeText(table, int(code)));
    };
    addKnown(group, "Dokončení", building.Dokonceni.day, dateToText(building.Dokonceni));
    addCode("Konstrukce", DruhKonstrukceTable, building.Konst);
    if (const quint32 measured = building.ComputeBuiltUpArea())
        group.add("Zast.plocha", FormatGrouped0(building.ZPlocha) + "  (geo: " + FormatGrouped0(measured) + ')');
    else
        addKnown(group, "Zast.plocha", building.ZPlocha, FormatGrouped0(building.ZPlocha));
    addKnown(group, "Podlaží", building.Podlazi, QString::number(building.Podlazi));
    addKnown(group, "Ob.prostor", building.ObProstor, FormatGrouped0(building.ObProstor));
    addKnown(group, "Podl.plocha", building.PPlocha, FormatGrouped0(building.PPlocha));
    addKnown(group, "Bytů", building.Bytu, QString::number(building.Bytu));
    addCode("Kanalizace", KanalizaceTable, building.Kanal);
    addCode("Plyn", PlynTable, building.Plyn);
    addCode("Vodovod", VodovodTable, building.Voda);
    addCode("Výtah", VytahTable, building.Vytah);
    addCode("Vytápění", VytapeniTable, building.Vytapnei);
}

static void AddRuianStavbaRows(PropertyGroup group, const CUZK_RUIAN_Stavba &building)
{
    addNamed(group, "Typ", building.FormatNumbers()).bold();
    addNamed(group, "Využití", ZPVYBU_Table.name(building.Vyuziti));
    addAddress(group, building);
    addConstruction(group, building);
    if (building.IsKnId)
        group.add("IdKN", QString::number(building.IsKnId));
    else
        addStatus(group, "KN", "Nemovitost není zapsána v KN");
    if (isEmpty(building.Poly)) {
        QString message = "Stavba nemá v RUIAN geometrii.\r\n";
        if (building.Pos.x != 0 && building.Pos.y != 0)
            message += "Zobrazí se kruh kolem známého definičního bodu.\r\n";
        addStatus(group, "Mapa", message.trimmed());
    }
}

bool addRuianBuildings(PropertyList &list, quint32 KU, quint64 IdKN)
{
    const auto area = loadedArea(KU);
    if (!area)
        return false;
    const std::vector<const CUZK_RUIAN_Stavba *> objects = area->FindOnParcel(IdKN);
    for (const CUZK_RUIAN_Stavba *building : objects)
        AddRuianStavbaRows(list.group("Stavební objekt RUIAN"), *building);
    return !objects.empty();
}

void AddRuianStavby(PropertyList &list, quint32 KU, quint64 IdKN)
{
    if (IdKN && !addRuianBuildings(list, KU, IdKN))
        addStatus(list.group(buildingCaption), "RUIAN",
                  loadedArea(KU) ? "Stavba neexistuje v RUIAN ! (nelze ji zobrazit na mapě)"
                                 : "Není načten RUIAN pro toto KÚ ! (nelze ji zobrazit na mapě)");
}

static void addInformation(PropertyList &list, const QString &text)
{
    list.group("Informace").add("Info", text, "Informace").valueColour(look::Colour::Danger).lines(GridRow::allLines);
}

void addMissingServer(PropertyList &list, quint32 KU)
{
    const QString missing = g_RuianManager.missingServer();
    if (!missing.isEmpty() && !loadedArea(KU))
        addInformation(list, missing);
}

// ---- places outside the sheets

static void addBuildingsOn(PropertyList &list, quint32 KU, const CUZK_RUIAN_Parcela &parcel)
{
    const auto area = loadedArea(KU);
    if (!area || !parcel.B_KO || !parcel.B_MU)
        return;
    const bool hasOne = parcel.B_MU == 1;
    for (const CUZK_RUIAN_Stavba &building : area->stavby) {
        if (hasOne ? building.Id != parcel.B_KO : building.IdParc != parcel.Id)
            continue;
        AddRuianStavbaRows(list.group("Stavební objekt RUIAN na parcele"), building);
        if (hasOne)
            break;
    }
}

void ShowRuianParcel(PropertyList &list, quint32 KU, const CUZK_RUIAN_Parcela &parcel)
{
    PropertyGroup group = list.group("Parcela");
    addParcelNumber(group, parcel.number()).bold();
    addLand(group, parcel.DRUPOZ, parcel.ZPVYPA, parcel.VYM);
    addTerritory(group, KU);
    addIdKN(group, parcel.Id);

    addBuildingsOn(list, KU, parcel);
    AddLegalRelationsGroup(list, PropertyKind::Parcel, parcel.Id);
}

void ShowRuianArea(PropertyList &list, quint32 KU)
{
    const std::optional<TerritoryPlace> place = placeOfTerritory(KU);
    if (!place || !KRAJ_Table.find(place->district->kraj))
        return;
    PropertyGroup group = list.group("Katastrální území");
    addTerritory(group, KU);
    addMunicipality(group, place->municipality->kod);
    addInformation(list, joined({"RUIAN pro toto KÚ není načtený.\r\nPrůběžné načítání RUIAN pro jiná KÚ lze povolit v "
                                 "ribbonu.\r\nParcely se vyhledávají pro Zoom 16-21.",
                                 g_RuianManager.missingServer()},
                                "\r\n"));
}
