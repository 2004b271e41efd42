#include "foundation/geo/polygons.h"

// Outlines are compared as they are, not rounded to a grid of whole numbers first.
#define BOOST_GEOMETRY_NO_ROBUSTNESS
#define BOOST_ALLOW_DEPRECATED_HEADERS // boost 1.74 includes some itself
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/register/point.hpp>

#include <algorithm>
#include <cmath>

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

double distance(const Point &point, const Box &box)
{
    return std::hypot(std::max({box.min.x - point.x, 0.0, point.x - box.max.x}),
                      std::max({box.min.y - point.y, 0.0, point.y - box.max.y}));
}

static Point between(const Point &from, const Point &to, double part)
{
    return {from.x + (to.x - from.x) * part, from.y + (to.y - from.y) * part};
}

// Along a straight line the distance falls and rises only once.
static Point nearestPoint(Point from, Point to, const Box &box)
{
    constexpr int steps = 50; // a side of a hundred kilometres is then shorter than a millimetre
    for (int i = 0; i < steps; ++i) {
        const Point first = between(from, to, 1 / 3.0), second = between(from, to, 2 / 3.0);
        if (distance(first, box) <= distance(second, box))
            to = second;
        else
            from = first;
    }
    return between(from, to, 1 / 2.0);
}

Point nearestPoint(const Polygon &polygon, const Box &box)
{
    Point nearest = between(box.min, box.max, 1 / 2.0);
    if (coveredBy(nearest, polygon)) // it may lie around the whole box
        return nearest;
    nearest = polygon.outer.front();
    const auto search = [&](const Ring &ring) {
        for (std::size_t i = 1; i < ring.size(); ++i)
            if (const Point point = nearestPoint(ring[i - 1], ring[i], box);
                distance(point, box) < distance(nearest, box))
                nearest = point;
    };
    search(polygon.outer);
    for (const Ring &hole : polygon.inner)
        search(hole);
    return nearest;
}

} // namespace geo
