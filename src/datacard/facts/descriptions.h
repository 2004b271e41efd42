// The descriptions from which those of a building's elements are chosen.
#pragma once

#include "datacard/facts/construction.h"
#include "foundation/menulist.h"

// What is offered for an element; nothing for those that the user names.
MenuList descriptionMenu(const DKarta_Provedeni_Konstrukce &element);

// Describes the element by the entry of its menu that has this id. Walls and heating keep the code too.
void setDescription(DKarta_Provedeni_Konstrukce &element, int id);
// Adds the entry to what an element of the type Listed says already.
void appendDescription(DKarta_Provedeni_Konstrukce &element, int id);

// An element's name or heating as it was worded before. Banks go on getting it so, and reports written then hold it.
QString formerWording(const QString &text);
