#include "valuation/open/pledges.h"

#include "cadastre/proceeding.h"

#include <algorithm>

// ---- what a sheet holds

std::vector<JPV_Veritel_Nemovitosti> ListSubjectItems(LV_Item &sheet)
{
    std::vector<JPV_Veritel_Nemovitosti> items;
    if (sheet.source != SheetSource::Overview)
        sheet.forEachValued([&](PropertyKind kind, auto &property) {
            items.push_back({sheet.KU_Kod, sheet.Tel_ID, sheet.LV_Cislo, property.IdKN, FormatNemText(&property),
                             sheet.ListPledgesOn(kind, property.IdKN)});
        });
    return items;
}

static JPV_Veritel pledgeOf(const LV_Item &sheet, const KN_JPV &relation)
{
    const KN_JPV_Strana &burdened = relation.Povinni;
    return {
        .territory = sheet.KU_Kod,
        .Tel_ID = sheet.Tel_ID,
        .LV_Cislo = sheet.LV_Cislo,
        .HJPV_ID = relation.HJPV_ID,
        .TYP_PRAVNIHO_VZTAHU = relation.TYP_PRAVNIHO_VZTAHU,
        .PORADI_K = relation.PORADI_K,
        .priority = relation.text_o_prednostnim_poradi,
        .proceeding = proceedingOf(relation),
        .propertyCount = int(burdened.Parcely.size() + burdened.Stavby.size() + burdened.Jednotky.size()
                             + burdened.PravaStavby.size()),
        .creditors = relation.Opravneni.Osoby,
    };
}

std::vector<JPV_Veritel> ListLVPledges(const LV_Item &sheet)
{
    std::vector<JPV_Veritel> pledges;
    if (sheet.source == SheetSource::Overview)
        return pledges;
    for (const KN_JPV &relation : sheet.CastC)
        if (relation.concernsSubject && pledgesValuedShare(relation))
            pledges.push_back(pledgeOf(sheet, relation));

    constexpr quint32 legalPerson = 20; // is known by its name alone
    KN_OsobaBase nobody;
    nobody.char_os = legalPerson;
    nobody.nazev = "nezajištěno";
    pledges.push_back(
        {.territory = sheet.KU_Kod, .Tel_ID = sheet.Tel_ID, .LV_Cislo = sheet.LV_Cislo, .creditors = {nobody}});
    return pledges;
}

// ---- the whole valuation

void ZastavyModel::load(const LoadedSheets &sheets, const CardValues &cards)
{
    *this = {};
    for (const auto &sheet : sheets.items) {
        std::ranges::move(ListLVPledges(*sheet), std::back_inserter(creditors));
        std::ranges::move(ListSubjectItems(*sheet), std::back_inserter(properties));
    }
    LinkDataCards(cards);
    SumByCreditor();
}

void ZastavyModel::LinkDataCards(const CardValues &cards)
{
    for (JPV_Veritel_Nemovitosti &property : properties) {
        const CardValue card = cards(property.territory, property.IdKN).value_or(CardValue());
        property.excluded = card.excluded;
        property.value = card.excluded ? 0 : card.value;
    }
}

void JPV_Veritel::Sum::add(const JPV_Veritel_Nemovitosti &property)
{
    ++count;
    value += property.value;
    withoutValue += property.lacksValue();
}

bool JPV_Veritel::isOnSheetOf(const JPV_Veritel_Nemovitosti &property) const
{
    return territory == property.territory && LV_Cislo == property.LV_Cislo;
}

const JPV_Veritel *ZastavyModel::find(const JPV_Veritel_Nemovitosti &property, quint64 HJPV_ID) const
{
    const auto creditor = std::ranges::find_if(
        creditors, [&](const JPV_Veritel &each) { return each.HJPV_ID == HJPV_ID && each.isOnSheetOf(property); });
    return creditor != creditors.end() ? &*creditor : nullptr;
}

void ZastavyModel::SumByCreditor()
{
    const auto addTo = [this](const JPV_Veritel_Nemovitosti &property, quint64 pledge,
                              JPV_Veritel::Sum JPV_Veritel::*sum) {
        if (const JPV_Veritel *creditor = find(property, pledge))
            (creditors[std::size_t(creditor - creditors.data())].*sum).add(property);
    };
    for (const JPV_Veritel_Nemovitosti &property : properties) {
        addTo(property, property.firstPledge(), &JPV_Veritel::first);
        for (std::size_t rank = 1; rank < property.pledges.size(); ++rank)
            addTo(property, property.pledges[rank], &JPV_Veritel::later);
    }
}

void ZastavyModel::RemoveEmptyCreditors(bool allUnsecured)
{
    std::erase_if(creditors, [allUnsecured](const JPV_Veritel &creditor) {
        return creditor.HJPV_ID == 0 && (allUnsecured || creditor.first.count == 0);
    });
}

void ZastavyModel::FilterProperties(const JPV_Veritel *creditor, Filter filter)
{
    const quint64 pledge = creditor ? creditor->HJPV_ID : 0;
    const auto isOnSheet = [&](const JPV_Veritel_Nemovitosti &property) {
        return !creditor || creditor->isOnSheetOf(property);
    };
    const auto ranksFirst = [&](int place) { return properties[std::size_t(place)].firstPledge() == pledge; };
    const auto passes = [&](int place) {
        const JPV_Veritel_Nemovitosti &property = properties[std::size_t(place)];
        return filter == AllProperties
               || (isOnSheet(property)
                   && (ranksFirst(place) || (filter == AnyRank && std::ranges::count(property.pledges, pledge))));
    };
    shown.clear();
    for (int place = 0; place < int(properties.size()); ++place)
        if (passes(place))
            shown.push_back(place);
    if (filter != AllProperties)
        std::ranges::stable_partition(shown, ranksFirst);
}

ZastavyModel::Ranks ZastavyModel::SplitPropertiesByRank(const JPV_Veritel &creditor) const
{
    Ranks ranks;
    for (const JPV_Veritel_Nemovitosti &property : properties) {
        if (!creditor.isOnSheetOf(property))
            continue;
        if (property.firstPledge() == creditor.HJPV_ID)
            ranks.first.push_back(property.IdKN);
        else if (std::ranges::count(property.pledges, creditor.HJPV_ID))
            ranks.later.push_back(property.IdKN);
    }
    return ranks;
}
