#include "server/bank/source.h"

#include "datacard/subjectsums.h"

BankSource::BankSource(const PosudekData &valuation, const CardLists &cards, const Analyzy &analyses)
    : valuation(valuation)
    , cards(cards)
    , analyses(analyses)
    , mainProperty(valuation.sheets->GetMainNemId())
    , currentSums(SumSubjectCardValues(cards, *valuation.sheets, false).prices)
    , futureSums(SumSubjectCardValues(cards, *valuation.sheets, true).prices)
{
    const auto found = mainProperty ? valuation.sheets->FindNemByIdKN(0, mainProperty) : std::nullopt;
    if (!found)
        return;
    const CardKey key{found->sheet->KU_Kod, mainProperty};
    mainCard = cards.find(key);
    mainFutureCard = cards.find(key.inState(true));
}

std::vector<const LV_Item *> BankSource::sheets() const
{
    std::vector<const LV_Item *> extracts;
    for (const auto &sheet : valuation.sheets->items)
        if (sheet->source == SheetSource::Extract && sheet->LV_Cislo != 0)
            extracts.push_back(sheet.get());
    return extracts;
}
