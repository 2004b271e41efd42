// Finds the few of many boxes that can contain a point. The plane is divided into cells, each of which knows the boxes
// that reach into it.
#pragma once

#include "foundation/geo/geometry.h"

#include <span>

class BoxGrid {
public:
    BoxGrid() = default;
    BoxGrid(const geo::Box &span, int columns, int rows);

    void enter(const geo::Box &box, int number);
    // The numbers of the boxes near the point, in the order in which they were entered.
    std::span<const int> near(const geo::Point &point) const;

private:
    int columnOf(double x) const;
    int rowOf(double y) const;

    geo::Box span;
    int columns = 0, rows = 0;
    std::vector<std::vector<int>> cells;
};
