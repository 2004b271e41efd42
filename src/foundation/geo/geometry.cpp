#include "foundation/geo/geometry.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

namespace geo {

// What a metre on the ground measures in the map's plane at 50° north, which holds for the whole country.
constexpr double planeMetresPerGroundMetre = 1.5557;

constexpr double rounding = std::numeric_limits<double>::epsilon();

static bool sameNumber(double a, double b)
{
    return std::abs(a - b) <= rounding * std::max({std::abs(a), std::abs(b), 1.0});
}

bool samePlace(const Point &a, const Point &b)
{
    return sameNumber(a.x, b.x) && sameNumber(a.y, b.y);
}

bool isEmpty(const Polygon &polygon)
{
    return polygon.outer.empty() && std::all_of(polygon.inner.begin(), polygon.inner.end(), std::mem_fn(&Ring::empty));
}

bool isEmpty(const MultiPolygon &polygons)
{
    return std::all_of(polygons.begin(), polygons.end(), [](const Polygon &polygon) { return isEmpty(polygon); });
}

static void extend(Box &box, const Point &point)
{
    box.min = {std::min(box.min.x, point.x), std::min(box.min.y, point.y)};
    box.max = {std::max(box.max.x, point.x), std::max(box.max.y, point.y)};
}

void extend(Box &box, const Box &other)
{
    if (other.isEmpty())
        return;
    if (box.isEmpty()) {
        box = other;
        return;
    }
    extend(box, other.min);
    extend(box, other.max);
}

Box envelope(const Polygon &polygon)
{
    if (polygon.outer.empty())
        return {};
    Box box{polygon.outer.front(), polygon.outer.front()};
    for (const Point &point : polygon.outer)
        extend(box, point);
    return box;
}

Box envelope(const MultiPolygon &polygons)
{
    Box box;
    for (const Polygon &polygon : polygons)
        extend(box, envelope(polygon));
    return box;
}

bool ExpandBox(Box &box, double metres)
{
    if (box.isEmpty())
        return true;
    const double d = metres * planeMetresPerGroundMetre;
    extend(box, Box{{box.min.x - d, box.min.y - d}, {box.max.x + d, box.max.y + d}});
    return false;
}

bool FitBoxToAspect(Box &box, double width, double height)
{
    if (box.isEmpty())
        return true;
    const double w = box.max.x - box.min.x;
    const double h = box.max.y - box.min.y;
    const double dx = std::max(0.0, (h * width / height - w) / 2);
    const double dy = std::max(0.0, (w * height / width - h) / 2);
    box = {{box.min.x - dx, box.min.y - dy}, {box.max.x + dx, box.max.y + dy}};
    return false;
}

bool overlap(const Box &a, const Box &b)
{
    return a.min.x <= b.max.x && b.min.x <= a.max.x && a.min.y <= b.max.y && b.min.y <= a.max.y;
}

bool within(const Point &point, const Box &box)
{
    return point.x > box.min.x && point.x < box.max.x && point.y > box.min.y && point.y < box.max.y;
}

// ---- points, lines and rings

// Positive when the point lies to the left of the line from a to b, 0 when it lies on it.
static double sideOf(const Point &a, const Point &b, const Point &point)
{
    const double left = (b.x - a.x) * (point.y - a.y);
    const double right = (b.y - a.y) * (point.x - a.x);
    const double side = left - right;
    return std::abs(side) <= 2 * rounding * (std::abs(left) + std::abs(right)) ? 0 : side;
}

enum class Place { Outside, OnEdge, Inside };

static Place placeIn(const Ring &ring, const Point &point)
{
    if (ring.size() < 4)
        return Place::Outside;
    bool inside = false;
    for (std::size_t i = 1; i < ring.size(); ++i) {
        const Point &a = ring[i - 1], &b = ring[i];
        if ((a.y > point.y) != (b.y > point.y)) {
            const double side = sideOf(a, b, point);
            if (side == 0)
                return Place::OnEdge;
            if ((side > 0) == (b.y > a.y))
                inside = !inside;
        } else if (b == point || (a.y == point.y && b.y == point.y && (a.x > point.x) != (b.x > point.x))) {
            return Place::OnEdge;
        }
    }
    return inside ? Place::Inside : Place::Outside;
}

static Place placeIn(const Polygon &polygon, const Point &point)
{
    Place place = placeIn(polygon.outer, point);
    for (const Ring &hole : polygon.inner) {
        if (place != Place::Inside)
            break;
        const Place inHole = placeIn(hole, point);
        if (inHole != Place::Outside)
            place = inHole == Place::OnEdge ? Place::OnEdge : Place::Outside;
    }
    return place;
}

bool within(const Point &point, const Polygon &polygon)
{
    return placeIn(polygon, point) == Place::Inside;
}

bool coveredBy(const Point &point, const Polygon &polygon)
{
    return placeIn(polygon, point) != Place::Outside;
}

// ---- adjoining polygons

static Ring cornersIn(const Polygon &polygon, Box box)
{
    // A corner on the very edge must not get lost in rounding.
    const Point margin{std::abs(box.max.x) * rounding, std::abs(box.max.y) * rounding};
    box = {{box.min.x - margin.x, box.min.y - margin.y}, {box.max.x + margin.x, box.max.y + margin.y}};
    Ring corners;
    const auto collect = [&](const Ring &ring) {
        for (const Point &p : ring)
            if (p.x >= box.min.x && p.x <= box.max.x && p.y >= box.min.y && p.y <= box.max.y)
                corners.push_back(p);
    };
    collect(polygon.outer);
    for (const Ring &hole : polygon.inner)
        collect(hole);
    return corners;
}

bool PolygonsShareVertex(const Box &box1, const Polygon &polygon1, const Box &box2, const Polygon &polygon2)
{
    if (!overlap(box1, box2))
        return false;
    // A road has thousands of corners, few of them near a given parcel.
    const Ring corners1 = cornersIn(polygon1, box2);
    const Ring corners2 = cornersIn(polygon2, box1);
    return std::any_of(corners1.begin(), corners1.end(), [&](const Point &a) {
        return std::any_of(corners2.begin(), corners2.end(), [&](const Point &b) { return samePlace(a, b); });
    });
}

} // namespace geo
