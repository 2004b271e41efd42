// Current-state cards for the properties of the ownership sheets. A new card holds what the cadastre and the territorial
// register tell of its property, and the valuation's settings.
#pragma once

#include "datacard/store/cardstore.h"
#include "valuation/open/loadedsheet.h"

class CardBasis;
class PosudekData;
struct CUZK_RUIAN_Stavba;

// The current card of a property, for whoever is going to show it: one that is missing is made, calculated and
// written. Null when the sheets don't list the property.
DKartaBase *provideCard(DKarta_Manager &cards, const PosudekData &valuation, const PropertyKey &property);

// Gives a property that has no current card its own, neither calculated nor written. Null when it has one.
DKartaBase *CreateMissingCard(DKarta_Manager &cards, const CardBasis &basis, const LV_Item &sheet,
                              const PropertyPointer &property);

// Adds what the territorial register knows of a new card's property.
void describeByRegister(DKartaBase &card);

// The card's building, or the house of its unit, as the territorial register has it now; without an Id where it has none or
// isn't loaded.
CUZK_RUIAN_Stavba registeredHouse(const DKartaBase &card);

// Tells a card what the register couldn't when it was made, since its data were away. Whatever the register has told
// once never comes again, so that what was deleted stays so. Nothing is calculated.
void completeFromRegister(DKartaBase &card);

// Makes, calculates and writes the missing cards of the valued land without buildings.
void CreateMissingDataCards(DKarta_Manager &cards, const PosudekData &valuation);
