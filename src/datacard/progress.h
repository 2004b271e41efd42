// How far an unfinished building is, where one card describes both states and the current price is derived from it.
#pragma once

#include "datacard/card.h"

// The method whose value the card concludes with; None where the methodology permits none.
Method finalMethod(const DKartaBase &card, bool future);
// Whether the card gives the state a price. That may be 0: a building not yet begun is worth nothing without its land.
bool hasPrice(const DKartaBase &card, bool future);

// Why the card's current price doesn't tell what the property is worth in its present state; empty when it does. Shown in
// red with the price, and by the report's log.
QString progressProblem(const DKartaBase &card);

// Whether the building counts as finished in the current price although it isn't: the cost value is taken as it is.
bool isPricedAsFinished(const DKartaBase &card);

// Whether the card tells how far the building is, but has no price that follows from it: it describes one state alone.
bool hasProgressForInformation(const DKartaBase &card);
