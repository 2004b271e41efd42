// Rows of areas that come from a spreadsheet through the clipboard.
#pragma once

#include "datacard/card.h"

// Appends them to the areas of a building or a unit; false, and nothing is appended, when a column can't be told. The
// columns may be storey, category, countable type, room and area, in this order. Any but the area may be missing, and a
// first line of headings is left out. A new row lies on the given storey unless it tells its own.
bool appendPastedAreas(DKartaBase &card, const QString &text, quint32 storey);
