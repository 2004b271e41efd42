#include "views/inspector/inspector.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"
#include "foundation/number.h"
#include "inspector/selection.h"
#include "pricedata/loaded.h"
#include "pricedata/rows.h"
#include "toolkit/grid/propertylist.h"
#include "valuation/open/openvaluation.h"

#include <QVBoxLayout>

CPropertiesWnd::CPropertiesWnd(QWidget *parent)
    : QWidget(parent)
    , list(new PropertyList)
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(list);
    setFocusProxy(list);
}

static QString territoryText(quint32 KU)
{
    return QString("%1  %2").arg(KU).arg(KU_Table.name(KU));
}

static void addSheet(PropertyList &list, const LV_Item &sheet)
{
    PropertyGroup group = list.group("List vlastnictví");
    group.add("Číslo LV", QString::number(sheet.LV_Cislo)).highlight();
    group.add("KÚ", territoryText(sheet.KU_Kod), "Katastrální území");
    if (sheet.Platnost.isValid())
        group.add("Platnost", sheet.Platnost.toString("d.M.yyyy HH:mm:ss"), "Platnost údajů katastru");
}

static void addProperty(PropertyList &list)
{
    static constexpr const char *captions[] = {"Parcela", "Stavba", "Jednotka", "Právo stavby", "Parcela ZE"};
    const PropertyKey &property = g_Selected.property;
    const ValuedShare share = g_Posudek.sheets->GetValuedShare(property.territory, property.id);
    PropertyGroup group = list.group(captions[int(property.kind)]);
    group.add("Nemovitost", g_Selected.itemHeading()).lines(3).highlight();
    if (!share.text.isEmpty())
        group.add("Podíl", share.text, "Oceňovaný podíl");
}

static void addRuianPlace(PropertyList &list)
{
    const std::optional<CUZK_RUIAN_Parcela> &parcel = g_Selected.ruianParcel;
    PropertyGroup group = list.group(parcel ? "Parcela v RUIAN" : "Katastrální území");
    group.add("KÚ", territoryText(g_Selected.ruianArea), "Katastrální území");
    if (!parcel)
        return;
    group.add("Parcela", parcel->number()).highlight();
    group.add("Výměra", FormatGroupedInt64(parcel->VYM) + " m2");
    group.add("Druh", DRUPOZ_Table.name(parcel->DRUPOZ)).lines(2);
    if (parcel->ZPVYPA)
        group.add("Využití", ZPVYPA_Table.name(parcel->ZPVYPA)).lines(2);
}

static void AddPriceRecord(PropertyGroup &parent, const KN_CenovyUdaj &record)
{
    PropertyGroup group = parent.group(record.Rizeni_V);
    group.add("KÚ", territoryText(record.KU), "Katastrální území");
    group.add("Typ", saleKindName(record.TypCU)).highlight();
    group.add("Cena", record.priceText(), "Cena").highlight();
    if (record.JednotkovaCena != 0)
        group.add("Cena /m2", cellText(record, RecordColumn::PricePerMetre));
    if (record.VymeraCelkem != 0)
        group.add("Parcely m2", cellText(record, RecordColumn::ParcelArea));
    group.add("Datum", record.dateText());
    group.add("Listina", record.listinaTyp).lines(3);
    PropertyGroup properties = group.group("Nemovitosti", false);
    for (const KN_CenovyUdaj_Nemovitost &property : record.Nemovitosti)
        properties.add(property.text, property.popis).lines(3);
}

static void addPriceRecords(PropertyList &list)
{
    std::vector<const KN_CenovyUdaj *> records;
    for (const quint32 index : g_Selected.priceRecords())
        records.push_back(&g_CenoveUdaje.records[index]);
    if (const KN_CenovyUdaj *paid = g_Selected.purchaseRecord())
        records.push_back(paid);
    if (records.empty())
        return;
    PropertyGroup group = list.group("Cenové údaje");
    for (const KN_CenovyUdaj *record : records)
        AddPriceRecord(group, *record);
}

void CPropertiesWnd::ShowSelection()
{
    list->refill([this] {
        if (const LV_Item *sheet = g_Posudek.sheets->find(g_Selected.property)) {
            if (g_Selected.property.isItem())
                addProperty(*list);
            addSheet(*list, *sheet);
        }
        if (g_Selected.ruianArea)
            addRuianPlace(*list);
        addPriceRecords(*list);
    });
}
