// What is asked of whole polygons. Their rings may run either way round.
#pragma once

#include "foundation/geo/geometry.h"

namespace geo {

// Whether nothing of the first polygon lies outside the second one or in a hole of it; they may touch.
bool liesWithin(const Polygon &part, const Polygon &whole);

// The centre of gravity; of a polygon without an area its first point.
Point centroid(const Polygon &polygon);

// Between the nearest points of the two, 0 when the point lies in the box.
double distance(const Point &point, const Box &box);
// The point of the polygon that is nearest to the box, one in the box where they overlap. The polygon has corners.
Point nearestPoint(const Polygon &polygon, const Box &box);

} // namespace geo
