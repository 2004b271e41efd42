// Makes the folders that a valuation begins with. When that fails, the user is told.
#pragma once

#include "valuation/head.h"

// With the head in it: a folder without one would pass for a damaged valuation.
bool createValuationFolder(PosudekHead &head, const QString &folder);

// For temporary files. Nobody else may see them, nor have them led elsewhere. One that is there is taken.
bool createWorkFolder(const QString &folder);
