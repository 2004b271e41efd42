#include "analysis/overview/overview.h"

#include "datacard/card.h"
#include "datacard/store/doubledhouses.h"
#include "datacard/store/subjectsums.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

Overview::Overview(const PosudekData &valuation, const CardLists &cards)
    : valuation(valuation)
    , cards(cards)
{
}

// The cadastre lists only the land of some houses.
static void tellUnrecordedBuilding(OverviewFacts &facts, const DKartaBase *card)
{
    using enum OverviewType;
    const bool isLandAlone = (facts.type == Parcel || facts.type == BuildingRight) && facts.typeMarks.size() == 1;
    if (!isLandAlone || !card || !card->as<DKartaStavba>() || !isUnrecorded(*card))
        return;
    facts.type = facts.type == Parcel ? ParcelWithBuilding : RightWithBuilding;
    facts.typeMarks.push_back({OverviewSign::UnrecordedBuilding});
}

std::vector<OverviewRow> Overview::rows() const
{
    std::size_t count = 0;
    for (const auto &sheet : valuation.sheets->items)
        sheet->forEachValued([&count](PropertyKind, const auto &) { ++count; });
    std::vector<OverviewRow> all;
    all.reserve(count);
    for (const auto &sheet : valuation.sheets->items)
        for (OverviewFacts &facts : factsOfSubject(*sheet)) {
            all.push_back({std::move(facts)});
            tellUnrecordedBuilding(all.back(), cardOf(all.back().key, false));
            FillCardValues(all.back());
        }
    return all;
}

const DKartaBase *Overview::cardOf(const PropertyKey &property, bool future) const
{
    if (future && !valuation.metodika->CenaSB)
        return nullptr;
    return cardOfState(cards, {property.territory, property.id, future});
}

void Overview::FillCardValues(OverviewRow &row) const
{
    const auto valuesOf = [&](bool future) {
        const DKartaBase *card = cardOf(row.key, future);
        return card ? valuesOfCard(*card, future, valuation.metodika->zaokrouhlovani) : OverviewValues();
    };
    row.current = valuesOf(false);
    row.future = valuesOf(true);
}

OverviewSums Overview::sumsOf(const std::vector<const OverviewRow *> &rows) const
{
    const auto sumOf = [&](bool future) {
        DKarta_Ceny sum;
        for (const OverviewRow *row : rows)
            if (const DKartaBase *card = cardOf(row->key, future))
                card->CenyRekap.AddToSum(card->DK_Typ, future, sum);
        return valuesOfSum(sum, valuation.metodika->zaokrouhlovani);
    };
    OverviewSums sums;
    sums.current = sumOf(false);
    if (valuation.metodika->CenaSB)
        sums.future = sumOf(true);
    for (const OverviewRow *row : rows) {
        sums.landArea += row->landArea();
        sums.current.costArea.value += row->current.costArea.value;
        sums.future.costArea.value += row->future.costArea.value;
    }
    return sums;
}

OverviewSums Overview::sumsOf(const std::vector<OverviewRow> &rows) const
{
    std::vector<const OverviewRow *> all;
    for (const OverviewRow &row : rows)
        all.push_back(&row);
    return sumsOf(all);
}
