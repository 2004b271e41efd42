// What the territorial register tells about a building in codes, with their texts.
#pragma once

#include "foundation/codetable.h"

extern const CodeTable DruhKonstrukceTable; // CUZK_RUIAN_Stavba::Konst
extern const CodeTable KanalizaceTable;     // Kanal
extern const CodeTable PlynTable;           // Plyn
extern const CodeTable VodovodTable;        // Voda
extern const CodeTable VytahTable;          // Vytah
extern const CodeTable VytapeniTable;       // Vytapnei
