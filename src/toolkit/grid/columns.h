// The columns of a grid and where they stand on the screen. Frozen ones stay when the rest scrolls sideways.
#pragma once

#include "toolkit/grid/column.h"

class GridColumns {
public:
    void set(std::vector<ColumnRules> columns);
    int count() const { return int(rules.size()); }
    const ColumnRules &operator[](int column) const { return rules[std::size_t(column)]; }

    void show(int column, bool shown) { rules[std::size_t(column)].hidden = !shown; }
    // Freezes so many of the first shown columns.
    void freeze(int number) { frozen = number; }
    void resize(int column, int width);

    // Gives the columns their widths. They are described for a small typeface and grow with the room there is.
    void arrange(int room);
    void scrollTo(int x) { scrolled = x; }
    int totalWidth() const;
    // What the shown columns need at least.
    int leastWidth() const;
    int frozenWidth() const;

    // The shown columns from left to right.
    const std::vector<int> &shown() const { return order; }
    // The column before or after this one, or -1.
    int next(int column, int step) const;
    bool isFrozen(int column) const;
    int left(int column) const;
    int width(int column) const { return places[std::size_t(column)].width; }
    // The column at a distance from the left edge, or -1.
    int at(int x) const;

private:
    struct Place {
        int left = 0, width = 0;
        int chosen = 0; // the width that the user gave the column
    };

    std::vector<ColumnRules> rules;
    std::vector<Place> places;
    std::vector<int> order;
    int frozen = 0;
    int scrolled = 0;
};
