// What a template lays over the first row of a list must cover all its rows.
#pragma once

#include "documents/excel/sheetcontent.h"
#include "documents/package/package.h"

// Stretches the filter, the tables, the conditional formats and the checks of input of the sheet in that part.
void stretchSheetRanges(Package &package, const QString &part, const ListRows &list);
// Stretches the names that a workbook's root element gives to ranges of that sheet, such as the print area.
void stretchNamedRanges(pugi::xml_node workbook, const QString &sheetName, const ListRows &list, int lastWrittenRow);
