#include "valuation/open/relationchecks.h"

#include "cadastre/registers/territorytables.h"

namespace {

// A parcel or a building where a sheet lists it.
template <class Item> struct Listed {
    const LV_Item *sheet = nullptr;
    const Item *item = nullptr;

    bool isValued() const { return item && item->inSubject; }
};

// For a building that is part of a parcel the item is that parcel.
struct ListedBuilding : Listed<KN_ItemNotes> {
    const KN_Stavba_Ex *ownProperty = nullptr;
};

} // namespace

static bool liesIn(const LV_Item &sheet, quint32 KU)
{
    return KU == 0 || sheet.KU_Kod == KU;
}

static Listed<KN_Parcela_Ex> findParcel(const LoadedSheets &sheets, quint32 KU, quint64 id)
{
    for (const auto &sheet : sheets.items) {
        if (!liesIn(*sheet, KU))
            continue;
        if (const auto parcel = std::ranges::find(sheet->Parcely, id, &KN_Parcela_Ex::IdKN);
            parcel != sheet->Parcely.end())
            return {sheet.get(), &*parcel};
    }
    return {};
}

static ListedBuilding findBuilding(const LoadedSheets &sheets, quint32 KU, quint64 id)
{
    const auto idOfPart = [](const KN_Parcela_Ex &parcel) { return parcel.SOUCASTI_STAVBA.IdKN; };
    for (const auto &sheet : sheets.items) {
        if (!liesIn(*sheet, KU))
            continue;
        if (const auto building = std::ranges::find(sheet->Stavby, id, &KN_Stavba_Ex::IdKN);
            building != sheet->Stavby.end())
            return {{sheet.get(), &*building}, &*building};
        if (const auto parcel = std::ranges::find(sheet->Parcely, id, idOfPart); parcel != sheet->Parcely.end())
            return {{sheet.get(), &*parcel}};
    }
    return {};
}

// "LV 120", "stejné LV 15" or "jiné LV"; empty when the reference tells neither the sheet's number nor its id.
static QString sheetText(quint32 number, quint64 id, const LV_Item &sheet, quint64 ownId)
{
    if (number)
        return QString("LV %1").arg(number);
    if (!id)
        return {};
    return id == ownId ? QString("stejné LV %1").arg(sheet.LV_Cislo) : "jiné LV";
}

static QString otherTerritory(quint32 KU, const LV_Item &sheet)
{
    return KU && KU != sheet.KU_Kod ? ", " + KU_Table.name(KU) : QString();
}

static RelationCheck CheckParcelList(const LoadedSheets &sheets, const LV_Item &sheet, quint64 ownSheetId,
                                     const std::vector<KN_ParcelaBase> &parcels)
{
    QStringList lines;
    for (const KN_ParcelaBase &parcel : parcels) {
        const auto listed = findParcel(sheets, parcel.KATUZE_KOD ? parcel.KATUZE_KOD : sheet.KU_Kod, parcel.IdKN);
        if (listed.isValued())
            continue;
        const QString place =
            sheetText(parcel.cislo_tel, parcel.tel_id, sheet, ownSheetId) + otherTerritory(parcel.KATUZE_KOD, sheet);
        lines << QString(listed.item ? "na parcele %1 (%2) není předmětem" : "na cizí parcele %1 (%2)")
                     .arg(parcel.number(), place);
    }
    return {lines.isEmpty() ? RelationCheck::Consistent : RelationCheck::Reported, lines.join("\r\n")};
}

RelationCheck CheckBuildingParcels(const LoadedSheets &sheets, quint32 KU, quint64 building)
{
    const ListedBuilding listed = findBuilding(sheets, KU, building);
    if (!listed.ownProperty || !listed.isValued())
        return {};
    return CheckParcelList(sheets, *listed.sheet, listed.ownProperty->TEL_ID, listed.ownProperty->ParcelyStavby);
}

RelationCheck CheckParcelBuildings(const LoadedSheets &sheets, quint32 KU, quint64 parcel)
{
    const auto listed = findParcel(sheets, KU, parcel);
    if (!listed.isValued())
        return {};
    if (!listed.item->SOUCASTI_STAVBA.exists())
        return {RelationCheck::Consistent};
    return CheckParcelList(sheets, *listed.sheet, listed.item->tel_id, listed.item->STAVBA_NA_VICE_PARCELACH);
}

RelationCheck CheckBuildingOnParcel(const LoadedSheets &sheets, quint32 KU, quint64 parcel)
{
    const auto land = findParcel(sheets, KU, parcel);
    if (!land.isValued())
        return {};
    const KN_StavbaBase &building = land.item->STAVBA_NA_PARCELE;
    if (!building.exists())
        return {RelationCheck::Consistent};
    const ListedBuilding listed = findBuilding(sheets, KU, building.IdKN);
    if (listed.isValued())
        return {RelationCheck::Consistent};
    const QString sheet =
        building.bez_lv ? "bez LV" : sheetText(building.CISLO_TEL, building.TEL_ID, *land.sheet, land.item->tel_id);
    return {RelationCheck::Reported,
            QString(listed.item ? "stavba na pozemku %1 (%2) není předmětem" : "cizí stavba na pozemku %1 (%2)")
                .arg(building.FormatText(), sheet + otherTerritory(building.KATUZE_KOD, *land.sheet))};
}
