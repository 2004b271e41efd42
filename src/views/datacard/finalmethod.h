// The buttons that tell which method gives a card's final price in each state, and let the appraiser choose another.
#pragma once

#include "datacard/card.h"

class FormItem;

// Sets the button's picture and tip, and hides it when the card doesn't value that state.
void showFinalMethod(FormItem &button, DKartaBase &card, bool future);
// Opens the menu below the button; true when something was chosen.
bool chooseFinalMethod(FormItem &button, DKartaBase &card, bool future);
