// Puts written cells among those of the template. The rows are written as text, with their strings in them, and
// packed at once: as a tree a long list would take ten times the memory.
#pragma once

#include "documents/excel/cellformats.h"
#include "documents/excel/sheetcontent.h"

// The whole part of a sheet, given the root element that the template has for it.
PackedBytes filledSheet(pugi::xml_node sheet, const SheetContent &content, CellFormats &formats);
