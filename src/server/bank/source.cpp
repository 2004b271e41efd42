#include "server/bank/source.h"

#include "datacard/store/subjectsums.h"

static ConclusionValues conclusion(const PosudekData &valuation, const CardLists &cards, bool future)
{
    return conclusionValues(SumSubjectCardValues(cards, *valuation.sheets, future), *valuation.metodika, future);
}

BankSource::BankSource(const PosudekData &valuation, const CardLists &cards, const Analyzy &analyses)
    : valuation(valuation)
    , cards(cards)
    , analyses(analyses)
    , mainProperty(valuation.sheets->GetMainNemId())
    , current(conclusion(valuation, cards, false))
    , future(conclusion(valuation, cards, true))
{
    const auto found = mainProperty ? valuation.sheets->FindNemByIdKN(0, mainProperty) : std::nullopt;
    if (!found)
        return;
    const CardKey key{found->sheet->KU_Kod, mainProperty};
    mainCard = cards.find(key);
    mainFutureCard = cards.find(key.inState(true));
}

bool isInBankDocument(const LV_Item &sheet)
{
    return sheet.source == SheetSource::Extract && sheet.LV_Cislo != 0;
}

std::vector<const LV_Item *> BankSource::sheets() const
{
    std::vector<const LV_Item *> extracts;
    for (const auto &sheet : valuation.sheets->items)
        if (isInBankDocument(*sheet))
            extracts.push_back(sheet.get());
    return extracts;
}

std::vector<const DKartaBase *> BankSource::valuedCards() const
{
    std::vector<const DKartaBase *> valued;
    for (const auto &sheet : valuation.sheets->items)
        sheet->forEachValued([&](PropertyKind, const auto &property) {
            if (const DKartaBase *card = cards.find({sheet->KU_Kod, property.IdKN}))
                valued.push_back(card);
        });
    return valued;
}
