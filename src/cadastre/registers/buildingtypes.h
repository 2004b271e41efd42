// Types of buildings, as the territorial register and the cadastre number them.
#pragma once

#include "foundation/codelist.h"

extern const CodeList TYPBUD_Table;
