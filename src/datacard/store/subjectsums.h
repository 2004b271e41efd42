// What the valued properties are worth by their cards.
#pragma once

#include "datacard/methods/recapitulation.h"
#include "datacard/store/cardlists.h"
#include "valuation/open/pledges.h"

struct SubjectSums {
    double floorArea = 0;   // of buildings and units
    double builtUpArea = 0; // of buildings
    DKarta_Ceny prices;     // of the valued shares, unrounded
    bool pricesUnfinishedAsFinished = false;
    int withoutValue = 0;  // properties that the prices lack, since their value wasn't found yet
    int withoutMethod = 0; // of them, where the methodology leaves none that could give it
};

// The card that gives the values of the key's state: the current one speaks for the future too when it describes both
// states or has no future card beside it. Null when the property has no current card.
const DKartaBase *cardOfState(const CardLists &cards, const CardKey &key);
// Adds the card that speaks for the key's state. False when the property has no current card.
bool AccumulateDataCardValues(const CardLists &cards, const CardKey &key, SubjectSums &sums);
// Over all sheets. A building without a card adds the built-up area that the register knows.
SubjectSums SumSubjectCardValues(const CardLists &cards, const LoadedSheets &sheets, bool future);

// The current value of a card's valued share as it is shown, by the methodology's rounding.
CardValue currentValueOf(const DKartaBase &card, const PosudekMetodika &metodika);
// The same for any property, as the pledges ask for it: pledges.load(sheets, cardValues(g_DKarty, metodika)).
CardValues cardValues(const CardLists &cards, const PosudekMetodika &metodika);
