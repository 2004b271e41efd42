// What the front page of a unit's card asks besides: where in the house it lies, its size and where its windows face.
#pragma once

class CardTab;

// The tab's form has the description as a record already.
void addUnitDescription(CardTab &tab);
