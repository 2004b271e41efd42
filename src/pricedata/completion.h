// The office tells only which properties were sold. Their areas, uses, addresses and outlines come from the
// territorial register.
#pragma once

#include "cadastre/territory/ruianarea.h"
#include "pricedata/pricerecord.h"

// Completes those properties of the records that lie in the area.
void completeFromRegister(KN_CenoveUdaje &sales, const CUZK_RUIAN_Manager_KU &area);
