#include "valuation/open/pledges.h"

#include "cadastre/proceeding.h"
#include "valuation/open/valuedowners.h"

#include <algorithm>

// ---- what a sheet holds

namespace {

using Pledge = JPV_Veritel_Nemovitosti::Pledge;

// Each owner's part has an order of pledges of its own.
class Ranking {
public:
    explicit Ranking(const LV_Item &sheet)
        : owners(valuedOwners(sheet))
    {
        for (const KN_JPV &relation : sheet.CastC)
            if (pledgesValuedShare(relation))
                burdened.insert(relation.HJPV_ID, burdenedBy(superiorOf(sheet.CastC, relation).Povinni.Osoby));
    }

    std::vector<Pledge> of(const std::vector<quint64> &inOrder) const
    {
        std::vector<Pledge> pledges;
        std::vector<int> earlier(owners.size());
        for (const quint64 id : inOrder) {
            Pledge &pledge = pledges.emplace_back(Pledge{.HJPV_ID = id, .part = 0});
            for (const std::size_t owner : burdened.value(id)) {
                pledge.rank = std::max(pledge.rank, ++earlier[owner]);
                pledge.part += owners[owner].part;
            }
        }
        return pledges;
    }

private:
    using Places = std::vector<std::size_t>; // among the owners

    // All, when the pledge names none of them.
    Places burdenedBy(const std::vector<KN_OsobaBase> &people) const
    {
        Places named, all;
        for (std::size_t owner = 0; owner < owners.size(); ++owner) {
            const auto &ids = owners[owner].ids;
            all.push_back(owner);
            if (std::ranges::find_first_of(people, ids, {}, &KN_OsobaBase::id) != people.end())
                named.push_back(owner);
        }
        return named.empty() ? all : named;
    }

    const std::vector<ValuedOwner> owners;
    QHash<quint64, Places> burdened; // by each pledge
};

} // namespace

std::vector<JPV_Veritel_Nemovitosti> ListSubjectItems(LV_Item &sheet)
{
    const Ranking ranking(sheet);
    std::vector<JPV_Veritel_Nemovitosti> items;
    if (sheet.source != SheetSource::Overview)
        sheet.forEachValued([&](PropertyKind kind, auto &property) {
            items.push_back({sheet.KU_Kod, sheet.Tel_ID, sheet.LV_Cislo, property.IdKN, FormatNemText(&property),
                             ranking.of(sheet.ListPledgesOn(kind, property.IdKN))});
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
        const CardValue card = cards(property.territory, property.IdKN).value_or(CardValue{.isFound = false});
        property.excluded = card.excluded;
        property.lacksValue = !card.excluded && !card.isFound;
        property.value = card.excluded ? 0 : card.value;
    }
}

const Pledge *JPV_Veritel_Nemovitosti::find(quint64 HJPV_ID) const
{
    const auto pledge = std::ranges::find(pledges, HJPV_ID, &Pledge::HJPV_ID);
    return pledge == pledges.end() ? nullptr : &*pledge;
}

bool JPV_Veritel_Nemovitosti::ranksFirst(quint64 HJPV_ID) const
{
    const Pledge *pledge = find(HJPV_ID);
    return HJPV_ID ? pledge && pledge->rank == 1 : pledges.empty();
}

void JPV_Veritel::Sum::add(const JPV_Veritel_Nemovitosti &property, double part)
{
    ++count;
    value += property.value * part;
    withoutValue += property.lacksValue;
    hasValue |= !property.excluded && !property.lacksValue;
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
    const auto add = [this](const JPV_Veritel_Nemovitosti &property, const Pledge &pledge) {
        if (const JPV_Veritel *found = find(property, pledge.HJPV_ID)) {
            JPV_Veritel &creditor = creditors[std::size_t(found - creditors.data())];
            (pledge.rank == 1 ? creditor.first : creditor.later).add(property, pledge.part);
        }
    };
    for (const JPV_Veritel_Nemovitosti &property : properties) {
        if (property.pledges.empty())
            add(property, Pledge()); // the entry of those that aren't pledged
        for (const Pledge &pledge : property.pledges)
            add(property, pledge);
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
    const auto ranksFirst = [&](int place) { return properties[std::size_t(place)].ranksFirst(pledge); };
    const auto passes = [&](int place) {
        const JPV_Veritel_Nemovitosti &property = properties[std::size_t(place)];
        return filter == AllProperties
               || (isOnSheet(property) && (ranksFirst(place) || (filter == AnyRank && property.find(pledge))));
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
        if (property.ranksFirst(creditor.HJPV_ID))
            ranks.first.push_back(property.IdKN);
        else if (property.find(creditor.HJPV_ID))
            ranks.later.push_back(property.IdKN);
    }
    return ranks;
}
