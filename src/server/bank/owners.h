// The owners of a sheet in the bank's document.
#pragma once

#include "foundation/xml.h"
#include "valuation/open/loadedsheet.h"

// Adds "Osoby" with those who hold the ownership right.
void writeOwners(XmlNode sheetNode, const LV_Item &sheet);
