// The columns of a grid and where they stand on the screen. Frozen ones stay when the rest scrolls sideways.
#pragma once

#include "toolkit/grid/column.h"
#include "toolkit/grid/columnwidths.h"

class GridColumns {
public:
    void set(std::vector<ColumnRules> columns);
    int count() const { return int(rules.size()); }
    const ColumnRules &operator[](int column) const { return rules[std::size_t(column)]; }

    void show(int column, bool shown) { rules[std::size_t(column)].hidden = !shown; }
    // Freezes so many of the first shown columns, and some more where half of the room is left then.
    void freeze(int number, int moreIfRoom) { wanted = number, welcome = moreIfRoom; }
    ColumnWidths widths;

    // Gives the columns their widths and places.
    void arrange(int room);
    void scrollTo(int x) { scrolled = x; }
    int totalWidth() const;
    int frozenWidth() const;

    // The shown columns from left to right.
    const std::vector<int> &shown() const { return order; }
    bool isFrozen(int column) const;
    int left(int column) const;
    int width(int column) const { return widths[column]; }
    // The column at a distance from the left edge, or -1.
    int at(int x) const;

private:
    void findFrozen(int room);

    std::vector<ColumnRules> rules;
    std::vector<int> lefts;
    std::vector<int> order;
    int wanted = 0, welcome = 0, frozen = 0; // of columns
    int scrolled = 0;
};
