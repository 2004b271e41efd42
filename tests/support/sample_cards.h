// What the appraiser has entered in the data cards of the sample valuations.
#pragma once

#include "datacard/card.h"

namespace sample {

void describeHouse(DKartaStavba &house);
// Of a copy of the house's card.
void convertAttic(DKartaStavba &house);
void describeGarden(DKartaParcela &garden);
void describeDrive(DKartaParcela &drive);

// Flats, shops and garages, each by its use and its share in the house.
void describeUnit(DKartaJednotka &unit);

void describeBarn(DKartaStavba &barn);
void describeFarmland(DKartaParcela &land);

} // namespace sample
