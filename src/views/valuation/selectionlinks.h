// A property that is picked in one view is shown by the others.
#pragma once

#include "views/valuation/propertiespane.h"

class Shell;

void linkSelection(Shell &shell, LVView &properties);

// Opens the views of a property that the switches ask for.
void openViewsOf(const PropertyKey &property, const LVView::Switches &switches);
// The user asks for its data card, by a double click or Enter. False where he can't have one: of a whole sheet or what an
// overview lists, while the subject is being chosen, and in developer projects.
bool openCardOf(PropertyKey property);
