// What the front page of a unit's card asks besides: where in the house it lies, its size and where its windows face.
#pragma once

#include "toolkit/forms/comboitems.h"

class CardTab;

inline constexpr int storeyOfFlat = 1130;

// The tab's form has the description as a record already.
void addUnitDescription(CardTab &tab);
void addOrientation(CardTab &tab);
// The storeys that a unit may be on, the usual ones first.
ComboItems storeysOfAnyHouse();
