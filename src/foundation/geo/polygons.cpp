#include "foundation/geo/polygons.h"

// Outlines are compared as they are, not rounded to a grid of whole numbers first.
#define BOOST_GEOMETRY_NO_ROBUSTNESS
#define BOOST_ALLOW_DEPRECATED_HEADERS // boost 1.74 includes some itself
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/register/point.hpp>

BOOST_GEOMETRY_REGISTER_POINT_2D(geo::Point, double, boost::geometry::cs::cartesian, x, y)

namespace geo {

namespace bg = boost::geometry;

// The library's answers about edges hold only for closed rings that run clockwise, and holes that run the other way.
static bg::model::polygon<Point> oriented(const Polygon &polygon)
{
    bg::model::polygon<Point> copy;
    copy.outer().assign(polygon.outer.begin(), polygon.outer.end());
    for (const Ring &hole : polygon.inner)
        copy.inners().emplace_back(hole.begin(), hole.end());
    bg::correct(copy);
    return copy;
}

bool liesWithin(const Polygon &part, const Polygon &whole)
{
    if (part.outer.empty() || whole.outer.empty() || !overlap(envelope(part), envelope(whole)))
        return false;
    try {
        return bg::within(oriented(part), oriented(whole));
    } catch (const bg::exception &) {
        return false; // an outline that crosses itself
    }
}

Point centroid(const Polygon &polygon)
{
    if (polygon.outer.empty())
        return {};
    const auto copy = oriented(polygon);
    Point centre = polygon.outer.front();
    if (bg::area(copy) > 0)
        bg::centroid(copy, centre);
    return centre;
}

} // namespace geo
