// The two pictures that are cut from the zoning plan.
#pragma once

#include "foundation/files.h"
#include "valuation/open/openvaluation.h"

constexpr int zoningPictureCount = 2;

// Where one of them lies, if it has been inserted.
inline QString zoningPicturePath(const PosudekData &valuation, int index)
{
    return existingPath(valuation.folders.uzplan + QString("/Uzplan0_%1.jpg").arg(index));
}
