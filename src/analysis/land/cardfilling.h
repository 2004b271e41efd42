// Carries the tables of land prices into the current cards of the valued parcels. Missing cards are made first, and all
// are recalculated afterwards; those that changed are marked, and nothing is written.
#pragma once

#include "datacard/cardstore.h"

// Divides the farmland that is locked to the market analysis by its protection classes, and locks it to the farmland's
// table. Cards with prices of their own stay, and so does a parcel without soil qualities, which the table can't price.
void fillFarmlandCards(DKarta_Manager &cards, PosudekData &valuation);

// Gives all land the cost price of its kind, where that has one.
void fillCostPrices(DKarta_Manager &cards, const PosudekData &valuation);
