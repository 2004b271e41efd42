// All rows of a grid, and which of them are shown in which order.
#pragma once

#include "toolkit/grid/row.h"

#include <deque>
#include <functional>

struct GridSorting {
    int column = -1; // none
    Qt::SortOrder order = Qt::AscendingOrder;
};

class GridRows {
public:
    std::deque<GridRow> all;
    std::vector<int> shown; // positions in all, from top to bottom
    bool indentsBelowCaptions = false;

    // Finds the shown rows again. A tree and rows under captions keep their order.
    void arrange(const GridSorting &sorting, const std::function<bool(int row)> &passesFilters);

    // True for rows that others belong to.
    bool isParent(int row) const;
    // The first row after this one that doesn't belong to it.
    int endOf(int row) const;
    // True when any row belongs to another one.
    bool isTree() const;
    // True when rows are moved in below others, which then have arrows before them.
    bool hasArrows() const { return anyMovedIn; }

    // Ticks a row with all that belong to it.
    void check(int row, int column, Qt::CheckState state);
    // Parents show whether all, some or none of their rows are ticked.
    void updateParentChecks(int column);

private:
    void sort(const GridSorting &sorting);
    void findDepths();

    bool anyMovedIn = false;
};
