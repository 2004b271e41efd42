// Carries the tables of land prices into the cards of the valued parcels, of both states. Missing cards are made first,
// and all are recalculated afterwards; those that changed are marked, and nothing is written.
#pragma once

#include "datacard/store/cardstore.h"

class PosudekData;

// How many cards of farmland there are.
struct FarmlandCards {
    int filled = 0;   // now
    int followed = 0; // the table before
    int left = 0;     // as they are
};

// Divides the farmland that is locked to the market analysis by its protection classes, and locks it to the farmland's
// table. What the appraiser has divided, priced by himself or put into another category stays, and so does a kind of land
// for which the analysis has no price.
FarmlandCards fillFarmlandCards(DKarta_Manager &cards, PosudekData &valuation);

// What that would still fill although some cards are filled: farmland that came later, or has got a price since. A line
// for each sheet.
QStringList unfilledFarmland(const CardLists &cards, const PosudekData &valuation);

// Gives all land the cost price of its kind, where that has one. Returns how many cards that are.
int fillCostPrices(DKarta_Manager &cards, const PosudekData &valuation);
