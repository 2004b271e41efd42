// The office describes buildings, units and shares only in words:
//
//     text   č.p. 280
//     popis  jednotka č. 2800009, byt v budově č.p. 280, část obce Prachatice II, na parcele st. 553 Prachatice,
//            podíl na společných částech domu a pozemku 830/9570
#pragma once

#include "pricedata/property.h"

// Fills in what the property's two texts tell: building type, house and unit number, use, part of municipality,
// parcel number and share. What they don't mention stays as it was.
void ParseDescriptions(KN_CenovyUdaj_Nemovitost &property);
