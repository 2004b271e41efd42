// The pages of a sheet's properties: what the cadastre says of each, beside what the territorial register does.

#include "cadastre/codelists.h"
#include "foundation/bpej.h"
#include "foundation/number.h"
#include "views/inspector/blocks.h"
#include "views/inspector/pages.h"

// ---- what they share

// Returns the row of its name.
static Property addBuilding(PropertyGroup &group, const QString &name, const KN_StavbaBase &building)
{
    const Property first = addNamed(group, name, building.FormatText());
    addNamed(group, "Využití", ZPVYBU_Table.name(building.ZPVYBU_KOD));
    return first;
}

static void addOwnBuilding(PropertyGroup &group, const QString &name, const KN_StavbaBase &building)
{
    addBuilding(group, name, building).highlight();
    addIdKN(group, building.IdKN);
}

static void AddParcelaBlock(PropertyGroup &parent, const KN_ParcelaBase &parcel, bool expanded)
{
    PropertyGroup group = parent.group(parcel.number() + unlessZero("  (LV %1)", parcel.cislo_tel), expanded);
    addParcelNumber(group, parcel.number());
    if (parcel.KATUZE_KOD)
        addTerritory(group, parcel.KATUZE_KOD);
    if (parcel.cislo_tel)
        addNamed(group, "LV", QString::number(parcel.cislo_tel)).warn();
    addIdKN(group, parcel.IdKN);
    AddParcelaRuianStatus(group, parcel.ruianMatch);
}

static void addLandBelow(PropertyGroup parent, const std::vector<KN_ParcelaBase> &parcels, bool expanded = true)
{
    PropertyGroup group = parent.group("Na parcele");
    for (const KN_ParcelaBase &parcel : parcels)
        AddParcelaBlock(group, parcel, expanded);
}

static void AddOchrany(PropertyList &list, const std::vector<KN_OchranaNem> &protections)
{
    PropertyGroup group = list.group("Ochrany nemovitosti");
    for (const KN_OchranaNem &protection : protections)
        group.add(QString::number(protection.ZPOCHR_KOD), protection.ZPOCHR_NAZEV, "Ochrana");
}

static void AddPlomba(PropertyList &list, const QString &seal)
{
    if (seal.startsWith('P'))
        list.group("Plomba").add("Plomba", "Právní vztahy jsou dotčeny změnou", "Plomba").warn();
}

static void addSoilQualities(PropertyList &list, const std::vector<KN_Bpej> &units)
{
    if (units.empty())
        return;
    PropertyGroup group = list.group("BPEJ");
    for (const auto &[code, area] : units) {
        QString value = QString(" %1 m2").arg(area);
        if (const double price = bpejPrice(code); price != 0) // no line ends within it
            value += '\t' + FormatGrouped2(area * price).append(" Kč").replace(' ', QChar::Nbsp);
        group.add(QString::asprintf("%05u  (%u)", code, GetBpejProtectionClass(code)), value, "BPEJ");
    }
}

static void addValuesAndRelations(PropertyList &list, const LV_Item &sheet, PropertyKind kind, quint64 IdKN)
{
    AddValuationGroup(list, sheet.KU_Kod, IdKN);
    AddLegalRelationsGroup(list, kind, IdKN);
}

// ---- parcels

static void addSheetOfBuilding(PropertyGroup &group, const KN_Parcela_Ex &parcel, const LV_Item &sheet)
{
    const KN_StavbaBase &building = parcel.STAVBA_NA_PARCELE;
    if (building.CISLO_TEL) {
        addNamed(group, "LV", QString::number(building.CISLO_TEL)).warn();
        return;
    }
    if (building.TEL_ID)
        addNamed(group, "LV",
                 building.TEL_ID == parcel.tel_id ? QString("stejné LV %1").arg(sheet.LV_Cislo) : "na jiném LV");
    if (building.bez_lv)
        addNamed(group, "LV", "bez LV").warn();
}

static void addBuildingsOnParcel(PropertyList &list, const KN_Parcela_Ex &parcel, const LV_Item &sheet)
{
    const auto addFurtherLand = [&parcel](const PropertyGroup &group) {
        if (parcel.STAVBA_NA_VICE_PARCELACH.size() > 1)
            addLandBelow(group, parcel.STAVBA_NA_VICE_PARCELACH);
    };
    if (parcel.hasBuildingPart) {
        PropertyGroup group = list.group("Stavba součástí parcely");
        addOwnBuilding(group, "Budova", parcel.SOUCASTI_STAVBA);
        addFurtherLand(group);
    }
    if (const KN_StavbaBase &standing = parcel.STAVBA_NA_PARCELE; standing.exists()) {
        PropertyGroup group = list.group("Stavba na parcele (není součástí)");
        addBuilding(group, "Budova", standing);
        if (standing.KATUZE_KOD)
            addTerritory(group, standing.KATUZE_KOD);
        addSheetOfBuilding(group, parcel, sheet);
        addIdKN(group, standing.IdKN);
        addFurtherLand(group);
    }
    if (parcel.buildingOfRight) {
        PropertyGroup group = list.group("Stavba je součástí práva stavby");
        if (parcel.rightSheetNumber)
            group.add("Právo stavby", QString("LV  %1").arg(parcel.rightSheetNumber), "PS").warn();
    }
}

// Of two buildings, the register's objects of the one that is part of the parcel are shown.
static void addBuildingsInRegister(PropertyList &list, const KN_Parcela_Ex &parcel, quint32 KU)
{
    quint64 IdKN = 0;
    const auto take = [&](const KN_StavbaBase &building) {
        AddStavbaRuianStatus(list, building.ruianMatch);
        KU = building.KATUZE_KOD ? building.KATUZE_KOD : KU;
        IdKN = building.IdKN;
    };
    if (parcel.STAVBA_NA_PARCELE.exists())
        take(parcel.STAVBA_NA_PARCELE);
    if (parcel.hasBuildingPart)
        take(parcel.SOUCASTI_STAVBA);
    if (IdKN)
        addRuianBuildings(list, KU, IdKN);
}

void ShowParcela(PropertyList &list, const KN_Parcela_Ex &parcel, const LV_Item &sheet)
{
    AddSheetGroup(list, sheet, !parcel.inSubject);
    PropertyGroup group = list.group("Parcela");
    addParcelNumber(group, parcel.number()).highlight();
    addLand(group, parcel.DRUPOZ_KOD, parcel.ZPVYPA_KOD, parcel.VYMERA_PARCELY);
    addIdKN(group, parcel.IdKN);

    addBuildingsOnParcel(list, parcel, sheet);
    AddOchrany(list, parcel.Ochrany);
    AddPlomba(list, parcel.PLOMBA_PARCELY);
    addSoilQualities(list, parcel.BONITY_BPEJ);
    AddParcelaRuianStatus(list.top(), parcel.ruianMatch);
    AddParcelaRuianDiff(list, parcel, sheet.KU_Kod);
    addBuildingsInRegister(list, parcel, sheet.KU_Kod);
    addMissingServer(list, sheet.KU_Kod);
    addValuesAndRelations(list, sheet, PropertyKind::Parcel, parcel.IdKN);
}

void ShowParcelaZE(PropertyList &list, const KN_Parcela_PZE &parcel, const LV_Item &sheet)
{
    AddSheetGroup(list, sheet, !parcel.inSubject);
    AddPlomba(list, parcel.PLOMBA_PARCELY);
    PropertyGroup group = list.group("Parcela ZE");
    addParcelNumber(group, parcel.number()).highlight();
    addNamed(group, "Zdroj ZE", ZDPAZE_Table.name(parcel.KOD_ZDROJE_ZE));
    addArea(group, parcel.VYMERA_PARCELY);
    addIdKN(group, parcel.IdKN);
    group.add("PZE", "Parcelu ZE nelze zobrazit na mapě (nemá geometrii v RUIAN) !").warn().bold();

    addSoilQualities(list, parcel.BONITY_BPEJ);
    addValuesAndRelations(list, sheet, PropertyKind::Parcel, parcel.IdKN); // relations name it among all parcels
}

// ---- buildings

void ShowStavba(PropertyList &list, const KN_Stavba_Ex &building, const LV_Item &sheet)
{
    AddSheetGroup(list, sheet, !building.inSubject);
    PropertyGroup group = list.group("Stavba");
    addOwnBuilding(group, "Stavba", building);

    addLandBelow(list.top(), building.ParcelyStavby);
    AddOchrany(list, building.Ochrany);
    AddPlomba(list, building.PLOMBA_BUDOVY);
    AddRuianStavby(list, sheet.KU_Kod, building.IdKN);
    addMissingServer(list, sheet.KU_Kod);
    addValuesAndRelations(list, sheet, PropertyKind::Building, building.IdKN);
}

// ---- units

static void addBuildingOfUnit(PropertyGroup &group, const KN_StavbaBase &building)
{
    addBuilding(group, "Stavba", building);
    if (building.CISLO_TEL)
        addNamed(group, "LV", QString::number(building.CISLO_TEL));
    addIdKN(group, building.IdKN);
}

static void addParcelOfUnit(PropertyGroup &parent, const KN_Parcela_Ex &parcel)
{
    PropertyGroup group = parent.group(parcel.FormatText(false) + unlessZero("  (LV %1)", parcel.cislo_tel));
    addParcelNumber(group, parcel.number());
    addLand(group, parcel.DRUPOZ_KOD, parcel.ZPVYPA_KOD, parcel.VYMERA_PARCELY);
    addIdKN(group, parcel.IdKN);
    if (parcel.SOUCASTI_STAVBA.exists()) {
        PropertyGroup building = group.group("Stavba");
        addBuildingOfUnit(building, parcel.SOUCASTI_STAVBA);
    }
}

void ShowUnit(PropertyList &list, const KN_Jednotka &unit, const LV_Item &sheet)
{
    AddSheetGroup(list, sheet, !unit.inSubject);
    PropertyGroup group = list.group("Jednotka");
    addNamed(group, "Jednotka", QString("%1/%2").arg(unit.CISLO_BUDOVY).arg(unit.CISLO_JEDNOTKY)).highlight();
    addNamed(group, "Typ", TYPJED_Table.name(unit.TYPJED_KOD));
    addNamed(group, "Využití", ZPVYJE_Table.name(unit.ZPVYJE_KOD));
    if (unit.PODIL_JMENOVATEL)
        group.add("Podíl na spol.č.", QString("%1 / %2").arg(unit.PODIL_CITATEL).arg(unit.PODIL_JMENOVATEL), "Podíl");
    addIdKN(group, unit.IdKN);

    PropertyGroup buildings = list.group("Vymezeno v:  Budova ");
    for (const KN_Stavba_Ex &building : unit.Stavby) {
        addBuildingOfUnit(buildings, building);
        addLandBelow(buildings, building.ParcelyStavby, false);
    }
    PropertyGroup parcels = list.group("Vymezeno v:  Parcely");
    for (const KN_Parcela_Ex &parcel : unit.Parcely)
        addParcelOfUnit(parcels, parcel);

    AddOchrany(list, unit.Ochrany);
    AddPlomba(list, unit.PLOMBA_JEDNOTKY);
    for (const KN_Stavba_Ex &building : unit.Stavby)
        AddRuianStavby(list, sheet.KU_Kod, building.IdKN);
    addMissingServer(list, sheet.KU_Kod);
    addValuesAndRelations(list, sheet, PropertyKind::Unit, unit.IdKN);
}

// ---- building rights

void ShowBuildingRight(PropertyList &list, const KN_PS &right, const LV_Item &sheet)
{
    AddSheetGroup(list, sheet, !right.inSubject);
    PropertyGroup group = list.group("Právo stavby");
    addNamed(group, "Účel", UCEL_Table.name(right.UCELY_PRAVA_STAVBY)).highlight();
    group.add("Platnost do", right.PLATNOST_DO.isValid() ? right.PLATNOST_DO.toString("dd.MM.yyyy") : "00.00.0000",
              "Datum platnosti práva stavby");
    group.add("K pozemku", right.FormatShortText(true));
    if (right.SOUCASTI_STAVBA.exists()) {
        PropertyGroup building = list.group("Stavba součástí práva");
        addOwnBuilding(building, "Budova", right.SOUCASTI_STAVBA);
    }

    addLandBelow(list.top(), right.PARCELY);
    AddOchrany(list, right.Ochrany);
    AddPlomba(list, right.PLOMBA_PRAVA_STAVBY);
    AddRuianStavby(list, sheet.KU_Kod, right.SOUCASTI_STAVBA.IdKN);
    addMissingServer(list, sheet.KU_Kod);
    addValuesAndRelations(list, sheet, PropertyKind::BuildingRight, right.IdKN);
}
