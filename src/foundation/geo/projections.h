// Coordinates in other systems, and what is measured on the ground.
#pragma once

#include "foundation/geo/geometry.h"

namespace geo {

// Takes geometry from a first coordinate system to a second one and back. Geographic coordinates are degrees, with the
// longitude in x and the latitude in y. All transformations may be used from any thread.
class Transformation {
public:
    // Changes one point; false when it has no place in the other system.
    using PointFunction = bool (*)(Point &);

    constexpr Transformation(PointFunction forward, PointFunction inverse)
        : toSecond(forward)
        , toFirst(inverse)
    {
    }

    // The target has as many points as the source. False when any of them could not be transformed; the others are.
    template <class Geometry> bool forward(const Geometry &first, Geometry &second) const
    {
        second = first;
        return apply(second, toSecond);
    }
    template <class Geometry> bool inverse(const Geometry &second, Geometry &first) const
    {
        first = second;
        return apply(first, toFirst);
    }

private:
    static bool apply(Point &point, PointFunction function) { return function(point); }
    static bool apply(Polygon &polygon, PointFunction function);
    static bool apply(MultiPolygon &polygons, PointFunction function);

    PointFunction toSecond;
    PointFunction toFirst;
};

extern const Transformation g_MercatorToWgs84;
// S-JTSK, with both coordinates negative as on the national maps: x = -743081, y = -1043258.
extern const Transformation g_MercatorToKrovak;
extern const Transformation g_KrovakToWgs84;

// The shortest way over the ellipsoid, in metres.
double groundDistance(const Point &from, const Point &to);
// The area on the ground in m², measured on the ellipsoid, less the holes.
double groundArea(const MultiPolygon &polygons);

} // namespace geo
