// The menu of the highlighted parcel, which adds it to access routes and takes it out of them.
#pragma once

#include "foundation/geo/geometry.h"

class QPoint;

// Opens at that place of the screen, if the point lies in the highlighted parcel.
void showRouteMenu(const geo::Point &point, const QPoint &place);
