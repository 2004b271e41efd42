#include "valuation/open/loadedsheet.h"

#include "cadastre/codelists.h"
#include "valuation/sheets.h"

#include <algorithm>

LV_Item::LV_Item(const PosudekLV &list, KN_LV_Ex content)
    : KN_LV_Ex(std::move(content))
    , list(&list)
{
}

const PosudekLVitem *LV_Item::entry() const
{
    return list->FindItem(KU_Kod, LV_Cislo);
}

PropertyKey LV_Item::key(const NemPointer &property) const
{
    return {KU_Kod, LV_Cislo, PropertyKind(property.index()), idOf(property)};
}

int LV_Item::ownerCount() const
{
    return int(std::ranges::count_if(Vlastnici, &KN_Vlastnik::owns));
}

bool LV_Item::isValuedOwner(quint64 person) const
{
    const PosudekLVitem *own = entry();
    return own && std::ranges::find(own->VL_LIST, person, &PosudekVlItem::VL_ID) != own->VL_LIST.end();
}

bool isPledge(quint32 type)
{
    static constexpr quint32 pledges[] = {31, 32, 33, 34, 35, 103, 130, 163, 185, 238, 245, 253, 283, 286, 298, 310};
    return std::ranges::binary_search(pledges, type);
}

std::vector<quint64> LV_Item::landOfProperties(bool subjectOnly) const
{
    std::vector<quint64> ids;
    const auto add = [&ids](const auto &parcels) {
        for (const KN_ParcelaBase &parcel : parcels)
            ids.push_back(parcel.IdKN);
    };
    const auto counts = [subjectOnly](const KN_ItemNotes &item) { return item.inSubject || !subjectOnly; };
    for (const KN_Parcela_Ex &parcel : Parcely)
        if (counts(parcel))
            ids.push_back(parcel.IdKN);
    for (const KN_Stavba_Ex &building : Stavby)
        if (counts(building))
            add(building.ParcelyStavby);
    for (const KN_Jednotka &unit : Jednotky)
        if (counts(unit)) {
            for (const KN_Stavba_Ex &building : unit.Stavby)
                add(building.ParcelyStavby);
            add(unit.Parcely);
        }
    for (const KN_PS &right : PravaStavby)
        if (counts(right))
            add(right.PARCELY);
    return ids;
}

std::vector<quint64> LV_Item::ListPledgesOn(PropertyKind kind, quint64 IdKN) const
{
    constexpr std::size_t most = 20;
    std::vector<quint64> pledges;
    for (const KN_JPV &relation : CastC)
        if (pledges.size() < most && isPledge(relation.TYP_PRAVNIHO_VZTAHU)
            && namesProperty(relation.Povinni, kind, IdKN))
            pledges.push_back(relation.HJPV_ID);
    return pledges;
}

quint64 idOf(const NemPointer &property)
{
    return std::visit([](const auto *item) { return item->IdKN; }, property);
}

KN_ItemNotes &notesOf(const NemPointer &property)
{
    return std::visit([](auto *item) -> KN_ItemNotes & { return *item; }, property);
}

// ---- texts

static QString nameOf(const KN_Parcela_Ex &parcel)
{
    return parcel.FormatShortText();
}

static QString nameOf(const KN_Stavba_Ex &building)
{
    return building.FormatShortText();
}

static QString nameOf(const KN_Jednotka &unit)
{
    return QString("%1/%2 (%3)")
        .arg(unit.CISLO_BUDOVY)
        .arg(unit.CISLO_JEDNOTKY)
        .arg(ZPVYJE_Table.name(unit.ZPVYJE_KOD));
}

static QString nameOf(const KN_PS &right)
{
    return right.FormatShortText(false);
}

static QString nameOf(const KN_Parcela_PZE &parcel)
{
    return parcel.number();
}

QString FormatNemText(const NemPointer &property)
{
    return std::visit([](const auto *item) { return nameOf(*item); }, property);
}
