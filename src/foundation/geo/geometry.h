// Places and shapes on the map. All coordinates are Web-Mercator metres, x to the east and y to the north, unless
// a function says otherwise.
#pragma once

#include <vector>

namespace geo {

struct Point {
    double x = 0;
    double y = 0;
    bool operator==(const Point &) const = default;
};

// A closed line: the last point repeats the first one.
using Ring = std::vector<Point>;

struct Polygon {
    Ring outer;
    std::vector<Ring> inner; // holes
    bool operator==(const Polygon &) const = default;
};

using MultiPolygon = std::vector<Polygon>;

// True when no ring has a point.
bool isEmpty(const Polygon &polygon);
bool isEmpty(const MultiPolygon &polygons);

// A rectangle; all zero means none.
struct Box {
    Point min;
    Point max;
    bool isEmpty() const { return *this == Box(); }
    bool operator==(const Box &) const = default;
};

// The smallest box around a shape, no box around an empty one.
Box envelope(const Polygon &polygon);
Box envelope(const MultiPolygon &polygons);

// Grows the box so that it contains the other one.
void extend(Box &box, const Box &other);

// Moves every side outwards by so many metres on the ground. True when there is no box, which then stays none.
bool ExpandBox(Box &box, double metres);

// Grows the box around its centre to the shape of a picture. True when there is no box, which then stays none.
bool FitBoxToAspect(Box &box, double width, double height);

// Boxes that only touch overlap too.
bool overlap(const Box &a, const Box &b);

// Strictly inside, as opposed to lying on a side.
bool within(const Point &point, const Box &box);
// Inside the outline, but neither on it nor in a hole nor on its edge.
bool within(const Point &point, const Polygon &polygon);
// Inside the outline or on it; the edge of a hole belongs to the polygon.
bool coveredBy(const Point &point, const Polygon &polygon);

// Whether two polygons have a common corner, as adjoining parcels do. The boxes are those around the polygons.
bool PolygonsShareVertex(const Box &box1, const Polygon &polygon1, const Box &box2, const Polygon &polygon2);

// Equal but for the last digit of a computation.
bool samePlace(const Point &a, const Point &b);

} // namespace geo
