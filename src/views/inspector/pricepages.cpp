// Recorded sales, each with the properties that were sold.

#include "analysis/analyses.h"
#include "cadastre/codelists.h"
#include "cadastre/registers/buildingattributes.h"
#include "foundation/number.h"
#include "inspector/saleanalysis.h"
#include "pricedata/loaded.h"
#include "valuation/open/openvaluation.h"
#include "views/inspector/blocks.h"
#include "views/inspector/pages.h"

using Sold = KN_CenovyUdaj_Nemovitost;

static constexpr const char *caption = "Cenové údaje";

// A blank and the code's name; nothing for 0.
static QString ifCode(const CodeList &names, quint32 code)
{
    return code ? ' ' + names.name(code) : QString();
}

static QString buildingName(const Sold &sold)
{
    return TYPBUD_Table.name(sold.TypStavebnihoObjektuKod) + unlessZero(" %1", sold.CisloDomovni);
}

static void AddPriceBuildingRows(PropertyGroup &group, const Sold &sold)
{
    const bool isPartOfParcel = sold.typ == Sold::Parcel && sold.SoucastiStavba;
    group.add("Stavba", buildingName(sold) + (isPartOfParcel ? "  součástí " + *sold.text : QString()));
    addNamed(group, "KÚ", territoryText(sold.katuzeKod));
    group.add("Využití", ZPVYBU_Table.name(sold.ZpusobVyuzitiKod));
    if (const QString address = sold.shortAddress(); !address.isEmpty())
        group.add("Adresa", address);
    addKnown(group, "Dokončení", sold.Dokonceni.day, dateToText(sold.Dokonceni));
    addKnown(group, "Konstr.", sold.DruhKonstrukceKod, codeText(DruhKonstrukceTable, int(sold.DruhKonstrukceKod)));
    const auto addNumber = [&group](const char *name, quint32 number, const char *unit) {
        addKnown(group, name, number, QString::number(number) + unit);
    };
    addNumber("Podlahová pl.", sold.PodlahovaPlocha, "  m2");
    addNumber("Zastavěná pl.", sold.ZastavenaPlocha, "  m2");
    addNumber("Podlaží", sold.PocetPodlazi, "");
    addNumber("Obestavěný prostor", sold.ObestavenyProstor, "  m3");
    addNumber("Bytů", sold.PocetBytu, "");
    if (sold.hasBuilding())
        group.add("Popis", sold.popis);
}

// ---- each of these adds a closed group for a property of its kind

static void addIfBuilding(PropertyGroup &sale, const Sold &sold)
{
    if (!sold.hasBuilding())
        return;
    const bool standsAlone = sold.typ == Sold::Building;
    const QString name = standsAlone ? *sold.text : "součástí " + buildingName(sold);
    PropertyGroup group = sale.group("Stavba " + name + ifCode(ZPVYBU_Table, sold.ZpusobVyuzitiKod), false);
    if (standsAlone)
        group.add("Stavba", sold.text);
    AddPriceBuildingRows(group, sold);
}

static void addIfUnit(PropertyGroup &sale, const Sold &sold)
{
    if (sold.typ != Sold::Unit)
        return;
    const QString number = QString("%1/%2").arg(sold.CisloDomovni).arg(sold.jednotka_cislo);
    const QString area = QString::number(sold.PlochaJednotky, 'f', 2) + " m2 (" + estimatedFromShare + ')';
    PropertyGroup group = sale.group("Jednotka " + number + ifCode(ZPVYJE_Table, sold.vyuziti_kod)
                                         + (sold.PlochaJednotky != 0 ? ' ' + area : QString()),
                                     false);
    group.add("Jednotka", number);
    group.add("Využití", ZPVYJE_Table.name(sold.vyuziti_kod));
    addKnown(group, "Výměra", sold.PlochaJednotky, area);
    group.add("Podíl", sold.shareText());
    group.add("Popis", sold.popis);
    AddPriceBuildingRows(group, sold);
}

static void addIfParcel(PropertyGroup &sale, const Sold &sold)
{
    if (sold.typ != Sold::Parcel)
        return;
    const QString area = FormatGroupedInt64(sold.VymeraParcely);
    PropertyGroup group = sale.group("Parc. " + *sold.text + (sold.VymeraParcely ? "  " + area + " m2" : QString())
                                         + ifCode(DRUPOZ_Table, sold.DruhPozemkuKod),
                                     false);
    group.add("Parcela", sold.text);
    addKnown(group, "Druh", sold.DruhPozemkuKod, DRUPOZ_Table.name(sold.DruhPozemkuKod));
    addKnown(group, "Využití", sold.ZpusobyVyuzitiPozemku, ZPVYPA_Table.name(sold.ZpusobyVyuzitiPozemku));
    addKnown(group, "Výměra", sold.VymeraParcely, area);
    group.add("Popis", sold.popis);
    if (sold.SoucastiStavba)
        group.add("Součástí", buildingName(sold));
}

static void addIfBuildingRight(PropertyGroup &sale, const Sold &sold)
{
    if (sold.typ == Sold::BuildingRight)
        sale.group("Právo stavby", false).add("Popis", sold.popis);
}

// ---- sales

// Returns the row of its price.
static Property AddPriceRecord(PropertyGroup &parent, const KN_CenovyUdaj &record)
{
    PropertyGroup sale = parent.group(record.Rizeni_V);
    addTerritory(sale, record.KU);
    sale.add("Typ", saleKindName(record.TypCU)).highlight();
    const Property price = addNamed(sale, "Cena", record.priceText()).highlight();
    addKnown(sale, "Cena /m2", record.JednotkovaCena, FormatGrouped2(record.JednotkovaCena));
    addKnown(sale, "Parcely m2", double(record.VymeraCelkem), FormatGroupedInt64(qint64(record.VymeraCelkem)));
    sale.add("Datum", record.dateText());
    sale.add("Listina", record.listinaTyp);
    sale.add("Nemovitosti", unlessZero("Par: %1  ", record.PocetParcel) + unlessZero("Bud: %1   ", record.PocetStaveb)
                                + unlessZero("Jed: %1   ", record.PocetJednotek)
                                + unlessZero("PS: %1   ", record.PocetPS));
    for (const auto addOfKind : {addIfBuilding, addIfUnit, addIfParcel, addIfBuildingRight})
        for (const Sold &sold : record.Nemovitosti)
            addOfKind(sale, sold);
    return price;
}

void ShowPriceGroup(PropertyList &list, const std::vector<quint32> &records)
{
    if (records.empty())
        return;
    PropertyGroup group = list.group(caption);
    for (const quint32 index : records) {
        const KN_CenovyUdaj &record = g_CenoveUdaje.records[index];
        Property price = AddPriceRecord(group, record);
        if (!g_Posudek.isOpen()) // sales can be browsed without a valuation
            continue;
        const bool isTaken = isInAnalysis(g_Analyzy, record);
        price.action(isTaken ? "dialog-ok" : "list-add", isTaken ? "Je zařazen v analýze" : "Zařadit do analýzy",
                     [index] { OnAddPriceToAnalysis(g_Posudek, g_Analyzy, index); });
    }
}

void ShowPurchase(PropertyList &list, const KN_CenovyUdaj &record)
{
    PropertyGroup group = list.group(caption);
    AddPriceRecord(group, record);
}
