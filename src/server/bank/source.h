// What the sections of the bank's document are written from.
#pragma once

#include "chapters/conclusionvalues.h"
#include "datacard/cardparts.h"
#include "datacard/store/cardlists.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

class Analyzy;

// Only the office's ownership sheets are.
bool isInBankDocument(const LV_Item &sheet);

struct BankSource {
    BankSource(const PosudekData &valuation, const CardLists &cards, const Analyzy &analyses);

    const PosudekData &valuation;
    const CardLists &cards;
    const Analyzy &analyses;

    // The main property and its cards, null without one.
    quint64 mainProperty;
    const DKartaBase *mainCard = nullptr, *mainFutureCard = nullptr;
    // A part of its present card; null when that kind of card has none.
    template <class Part> const Part *mainPart() const { return mainCard ? findPart<Part>(*mainCard) : nullptr; }

    // The methods that decide which sections there are, for both states.
    const MetodikaCena &methods() const { return valuation.metodika->soucasna; }
    bool usesComparison() const { return methods().Porovnavaci || methods().Porovnavaci_poz; }
    bool usesIncome() const { return methods().Vynosova || methods().Vynosova_poz; }

    // Those of the document, in the order of the valuation.
    std::vector<const LV_Item *> sheets() const;
    // Calls visit(card, property) with the present card of each valued property on them, in the document's order.
    template <class Visit> void forEachCard(Visit visit) const
    {
        for (const LV_Item *sheet : sheets()) {
            const auto visitValued = [&](const auto &properties) {
                for (const auto &property : properties)
                    if (const DKartaBase *card =
                            property.inSubject ? cards.find({sheet->KU_Kod, property.IdKN}) : nullptr)
                        visit(*card, property);
            };
            visitValued(sheet->Stavby);
            visitValued(sheet->Parcely);
            visitValued(sheet->PravaStavby);
            visitValued(sheet->Jednotky);
            visitValued(sheet->ParcelyZE);
        }
    }
    // The present cards of all valued properties, also of those that are on no such sheet: they count in all sums.
    std::vector<const DKartaBase *> valuedCards() const;
    // What the report concludes for either state.
    const ConclusionValues current, future;
};
