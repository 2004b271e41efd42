#include "cadastre/codelists.h"
#include "cadastre/registers/places.h"
#include "server/bank/owners.h"
#include "server/bank/sections.h"

using bank::addUnlessZero;

namespace {

void addId(XmlNode node, const char *tag, quint64 id)
{
    node.add(tag, QString::number(id));
}

void addFlag(XmlNode node, const char *tag, bool flag)
{
    node.add(tag, flag ? "1" : "0");
}

// The text of a code with the code itself, in "Name" and "NameCode".
void addCoded(XmlNode node, const char *name, const QString &text, quint32 code)
{
    node.add(name, text);
    node.add((QByteArray(name) + "Code").constData(), QString::number(code));
}

void writePlace(XmlNode node, quint32 KU)
{
    const std::optional<TerritoryPlace> place = placeOfTerritory(KU);
    const RegionRow *region = place ? KRAJ_Table.find(place->district->kraj) : nullptr;
    node.add("KodKraje", region ? region->nuts : "");
    node.add("NazevKraje", region ? region->nazev : "");
    node.add("KodOkresu", place ? place->district->nuts : "");
    node.add("NazevOkresu", place ? place->district->nazev : "");
    node.add("KodObce", QString::number(place ? place->municipality->kod : 0));
    node.add("NazevObce", place ? place->municipality->nazev : "");
    node.add("KodKU", QString::number(KU));
    node.add("NazevKU", place ? place->territory->nazev : "");
    node.add("PocetObyvatel", QString::number(place ? place->municipality->obyvatel : 0));
}

// What every property begins with.
template <class Property> void writeUse(XmlNode node, const Property &property)
{
    addId(node, "LVIndex", property.IdKN);
    addFlag(node, "IsUsed", property.inSubject);
    addFlag(node, "EvidovanaVKN", true);
}

// ---- buildings

void writeParcels(XmlNode building, const std::vector<KN_ParcelaBase> &parcels)
{
    XmlNode node = building.add("StavbaNaPozemcich");
    for (const KN_ParcelaBase &parcel : parcels)
        addId(node, "IndexPozemek", parcel.IdKN);
}

void writeBuilding(XmlNode node, const LV_Item &sheet, const KN_Stavba_Ex &building, bool isMain)
{
    writeUse(node, building);
    addId(node, "IdKN", building.IdKN);
    addId(node, "IdLV", sheet.Tel_ID);
    if (!building.ParcelyStavby.empty())
        addId(node, "IdParcela", building.ParcelyStavby.front().IdKN);
    addFlag(node, "Validated", true);
    addFlag(node, "HlavniNemovitost", isMain);
    writeParcels(node, building.ParcelyStavby);
}

// One that is no property of its own goes by the id of its parcel.
void writeBuildingOfParcel(XmlNode node, const LV_Item &sheet, const KN_Parcela_Ex &parcel)
{
    writeUse(node, parcel);
    addId(node, "IdKN", 0);
    addId(node, "IdLV", sheet.Tel_ID);
    addId(node, "IdParcela", parcel.IdKN);
    addFlag(node, "Validated", true);
    addFlag(node, "HlavniNemovitost", false);
    writeParcels(node, parcel.STAVBA_NA_VICE_PARCELACH);
}

// ---- units and parcels

void writeUnit(XmlNode node, const LV_Item &sheet, const KN_Jednotka &unit, bool isMain)
{
    const quint64 building = unit.Stavby.empty() ? 0 : unit.Stavby.front().IdKN;
    const quint64 parcel = unit.Parcely.empty() ? 0 : unit.Parcely.front().IdKN;
    writeUse(node, unit);
    addUnlessZero(node, "IndexStavba", building);
    addUnlessZero(node, "IndexKN", building ? building : parcel);
    addId(node, "IdKN", unit.IdKN);
    addId(node, "IdLV", sheet.Tel_ID);
    addUnlessZero(node, "IdParcela", parcel);
    addUnlessZero(node, "IdStavba", building);
    addFlag(node, "Validated", true);
    node.add("CisloStavby", QString::number(unit.CISLO_BUDOVY));
    node.add("CisloJednotky", QString::number(unit.CISLO_JEDNOTKY));
    addCoded(node, "TypJednotky", TYPJED_Table.name(unit.TYPJED_KOD), unit.TYPJED_KOD);
    addCoded(node, "ZpusobVyuziti", ZPVYJE_Table.name(unit.ZPVYJE_KOD), unit.ZPVYJE_KOD);
    for (const auto &[numerator, denominator] : {std::pair("Podil1", "Podil2"), std::pair("PodilP1", "PodilP2")}) {
        node.add(numerator, QString::number(unit.PODIL_CITATEL));
        node.add(denominator, QString::number(unit.PODIL_JMENOVATEL));
    }
    addFlag(node, "HlavniNemovitost", isMain);
    addFlag(node, "JednotkaVNerozdeleneBudove", false);
}

void writeNumber(XmlNode node, const KN_ParcelaBase &parcel)
{
    node.add("PC", parcel.number());
    node.add("PCKmen", QString::number(parcel.par_cis));
    addUnlessZero(node, "PCPoddeleni", parcel.podd_cis);
    addUnlessZero(node, "PCDil", parcel.dil_parcely);
}

void writeParcel(XmlNode node, const LV_Item &sheet, const KN_Parcela_Ex &parcel, bool isMain)
{
    static constexpr IdText numberings[] = {{1, "Stavební"}, {2, "Pozemková"}};
    const KN_StavbaBase &part = parcel.SOUCASTI_STAVBA, &building = part.exists() ? part : parcel.STAVBA_NA_PARCELE;
    writeUse(node, parcel);
    addUnlessZero(node, "IndexStavba", building.IdKN);
    addId(node, "IdKN", parcel.IdKN);
    addId(node, "IdLV", sheet.Tel_ID);
    addFlag(node, "Validated", true);
    writeNumber(node, parcel);
    node.add("Vymera", QString::number(parcel.VYMERA_PARCELY));
    addCoded(node, "Cislovani", codeText(numberings, int(parcel.druh_cis)), parcel.druh_cis);
    addCoded(node, "TypParcely", "Parcela KN", 1);
    addCoded(node, "DruhPozemku", DRUPOZ_Table.name(parcel.DRUPOZ_KOD), parcel.DRUPOZ_KOD);
    addCoded(node, "ZpusobVyuziti", ZPVYPA_Table.name(parcel.ZPVYPA_KOD), parcel.ZPVYPA_KOD);
    addFlag(node, "SoucastiPozemkuJeStavba", parcel.hasBuildingPart);
    addFlag(node, "IsGP", false);
    addFlag(node, "HlavniNemovitost", isMain);
}

// ---- a sheet

void writeSheet(XmlNode node, const LV_Item &sheet, quint64 mainProperty)
{
    addId(node, "LVIndex", sheet.Tel_ID);
    node.add("CisloLV", QString::number(sheet.LV_Cislo));
    writePlace(node, sheet.KU_Kod);
    writeOwners(node, sheet);

    for (const KN_Stavba_Ex &building : sheet.Stavby)
        writeBuilding(bank::childOf(node, "Stavby").add("Stavba"), sheet, building, building.IdKN == mainProperty);
    for (const KN_Parcela_Ex &parcel : sheet.Parcely)
        if (parcel.SOUCASTI_STAVBA.exists())
            writeBuildingOfParcel(bank::childOf(node, "Stavby").add("Stavba"), sheet, parcel);
    for (const KN_Jednotka &unit : sheet.Jednotky)
        writeUnit(bank::childOf(node, "Jednotky").add("Jednotka"), sheet, unit, unit.IdKN == mainProperty);
    for (const KN_Parcela_Ex &parcel : sheet.Parcely)
        writeParcel(bank::childOf(node, "Pozemky").add("Pozemek"), sheet, parcel, parcel.IdKN == mainProperty);
    for (std::size_t right = 0; right < sheet.PravaStavby.size(); ++right)
        addId(bank::childOf(node, "PravaStavby").add("PravoStavby"), "LVIndex", sheet.Tel_ID);
}

} // namespace

void writeSheets(XmlNode document, const BankSource &source)
{
    XmlNode sheets = document.add("IdentifikaceNemovitosti").add("ListyVlastnictvi");
    for (const LV_Item *sheet : source.sheets())
        writeSheet(sheets.add("ListVlastnictvi"), *sheet, source.mainProperty);
}
