#include "valuation/open/loadedsheet.h"

#include "cadastre/codelists.h"
#include "valuation/sheets.h"

#include <algorithm>
#include <cmath>
#include <numeric>

LV_Item::LV_Item(const PosudekLV &list, KN_LV_Ex content)
    : KN_LV_Ex(std::move(content))
    , list(&list)
{
}

const PosudekLVitem *LV_Item::entry() const
{
    return list->FindItem(KU_Kod, LV_Cislo);
}

PropertyKey LV_Item::key(const PropertyPointer &property) const
{
    return {KU_Kod, LV_Cislo, PropertyKind(property.index()), idOf(property)};
}

int LV_Item::ownerCount() const
{
    return int(std::ranges::count_if(Vlastnici, &KN_Vlastnik::owns));
}

bool LV_Item::isShared() const
{
    const auto ownsPart = [](const KN_Vlastnik &owner) { return owner.owns() && owner.citatel != owner.jmenovatel; };
    return ownerCount() > 1 || std::ranges::any_of(Vlastnici, ownsPart);
}

static PosudekVlItem sumOf(const PosudekVlItem &a, const KN_Vlastnik &b)
{
    if (!a.P_JMENOVATEL)
        return {a.VL_ID, b.citatel, b.jmenovatel};
    const quint64 common = std::lcm(a.P_JMENOVATEL, b.jmenovatel);
    return {a.VL_ID, a.P_CITATEL * (common / a.P_JMENOVATEL) + b.citatel * (common / b.jmenovatel), common};
}

PosudekVlItem LV_Item::shareOf(quint64 person) const
{
    PosudekVlItem share{person, 0, 0};
    for (const KN_Vlastnik &owner : Vlastnici) {
        if (owner.id != person || !owner.owns())
            continue;
        if (owner.jmenovatel)
            share = sumOf(share, owner);
        else if (ownerCount() == 1) // the sole owner has no fraction
            return {person, 1, 1};
    }
    return share;
}

bool LV_Item::isOnlyManager(quint64 person) const
{
    bool isListed = false;
    for (const KN_Vlastnik &listed : Vlastnici)
        if (listed.id == person) {
            if (listed.owns())
                return false;
            isListed = true;
        }
    return isListed;
}

bool LV_Item::isValuedOwner(quint64 person) const
{
    const std::vector<PosudekVlItem> chosen = list->valuedOwners(KU_Kod, LV_Cislo);
    return std::ranges::find(chosen, person, &PosudekVlItem::VL_ID) != chosen.end() && !isOnlyManager(person);
}

std::vector<PosudekVlItem> LV_Item::valuedShares() const
{
    constexpr double roundingOfSum = 1e-9;
    std::vector<PosudekVlItem> shares;
    double sum = 0;
    for (const PosudekVlItem &chosen : list->valuedOwners(KU_Kod, LV_Cislo)) {
        if (isOnlyManager(chosen.VL_ID))
            continue;
        const PosudekVlItem named = shareOf(chosen.VL_ID);
        // One choice holds for all sheets of an overview, on each with another share.
        const PosudekVlItem &share = named.P_JMENOVATEL || source == SheetSource::Overview ? named : chosen;
        if (!share.P_JMENOVATEL)
            continue;
        shares.push_back(share);
        sum += double(share.P_CITATEL) / double(share.P_JMENOVATEL);
    }
    if (std::abs(sum - 1) < roundingOfSum)
        shares.clear();
    return shares;
}

// By the groups in which the office numbers the types of relations, as new types of pledges come almost every year.
static bool isPledge(quint32 relationType)
{
    constexpr quint32 pledges = 3, pledgesOfPledges = 4;
    const CodeRow *type = TYPRAV_Table.find(relationType);
    return type && (type->group == pledges || type->group == pledgesOfPledges);
}

bool pledgesValuedShare(const KN_JPV &relation)
{
    // A pledge that was released has no creditor.
    return relation.concernsOwners && !relation.Opravneni.Osoby.empty() && isPledge(relation.TYP_PRAVNIHO_VZTAHU);
}

std::vector<quint64> LV_Item::landOfProperties(bool subjectOnly) const
{
    std::vector<quint64> ids;
    const auto add = [&ids](const auto &parcels) {
        for (const KN_ParcelaBase &parcel : parcels)
            ids.push_back(parcel.IdKN);
    };
    const auto counts = [subjectOnly](const PropertyNotes &item) { return item.inSubject || !subjectOnly; };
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

// The file's order stands for the rank only where dates can't tell it.
static void sortByRank(std::vector<const KN_JPV *> &pledges)
{
    const auto isDated = [](const KN_JPV *pledge) {
        return pledge->PORADI_K.isValid() && pledge->text_o_prednostnim_poradi.isEmpty();
    };
    if (std::ranges::all_of(pledges, isDated))
        std::ranges::stable_sort(pledges, {}, &KN_JPV::PORADI_K);
}

std::vector<quint64> LV_Item::ListPledgesOn(PropertyKind kind, quint64 IdKN) const
{
    constexpr std::size_t most = 20;
    std::vector<const KN_JPV *> pledges;
    for (const KN_JPV &relation : CastC)
        if (pledgesValuedShare(relation) && namesProperty(relation.Povinni, kind, IdKN))
            pledges.push_back(&relation);
    sortByRank(pledges);
    std::vector<quint64> ids;
    for (const KN_JPV *pledge : pledges)
        if (ids.size() < most)
            ids.push_back(pledge->HJPV_ID);
    return ids;
}

quint64 idOf(const PropertyPointer &property)
{
    return std::visit([](const auto *item) { return item->IdKN; }, property);
}

PropertyNotes &notesOf(const PropertyPointer &property)
{
    return std::visit([](auto *item) -> PropertyNotes & { return *item; }, property);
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

QString FormatNemText(const PropertyPointer &property)
{
    return std::visit([](const auto *item) { return nameOf(*item); }, property);
}
