// From a deed that a legal relation names to the order list of deeds.
#pragma once

#include "cadastre/relation.h"

// Searches the cadastre's collection for the deeds of a proceeding and puts those on the logged-in account's list that
// it doesn't have yet. Returns how many that were.
int FindListinyByRizeni(const KN_Rizeni &rizeni);

// Offers to put a deed on the list that the user has no file of. True when he wants to go on to the order.
bool offerDeedForOrder(const KN_JPV_Listina &deed);
