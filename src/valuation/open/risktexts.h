// Texts on risks that only the loaded sheets can tell.
#pragma once

#include "valuation/open/loadedsheets.h"

struct Rizika_LVC;

// Whom and what the rights of one proceeding burden, under a heading for each of their sheets.
QString FormatRightsText(const Rizika_LVC &rights, const LoadedSheets &sheets);
