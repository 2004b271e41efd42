#include "cadastre/territory/boxgrid.h"

#include <algorithm>

BoxGrid::BoxGrid(const geo::Box &span, int columns, int rows)
    : span(span)
    , columns(columns)
    , rows(rows)
    , cells(std::size_t(columns * rows))
{
}

// Where a value lies between two limits that are so many cells apart; what lies beyond them belongs to the last cell.
static int cellOf(double value, double from, double to, int cells)
{
    const double place = (value - from) / (to - from) * cells;
    return place > 0 ? int(std::min(place, cells - 1.0)) : 0; // also when there is no such place
}

int BoxGrid::columnOf(double x) const
{
    return cellOf(x, span.min.x, span.max.x, columns);
}

int BoxGrid::rowOf(double y) const
{
    return cellOf(y, span.min.y, span.max.y, rows);
}

void BoxGrid::enter(const geo::Box &box, int number)
{
    for (int row = rowOf(box.min.y); row <= rowOf(box.max.y); ++row)
        for (int column = columnOf(box.min.x); column <= columnOf(box.max.x); ++column)
            cells[std::size_t(row * columns + column)].push_back(number);
}

std::span<const int> BoxGrid::near(const geo::Point &point) const
{
    if (cells.empty() || !overlap({point, point}, span))
        return {};
    return cells[std::size_t(rowOf(point.y) * columns + columnOf(point.x))];
}
