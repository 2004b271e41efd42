// The question before a card takes another one's data. Where further cards could take them too, it lists them, so that
// twelve alike flats are one copy.
#pragma once

#include "datacard/store/cardchanges.h"

// False when nothing is to be copied. The user may have changed which of the further cards are chosen.
bool confirmCopy(const DKartaBase &card, const DKartaBase &source, std::vector<CopyTarget> &further);
