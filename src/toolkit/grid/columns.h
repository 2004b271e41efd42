// The columns of a grid and where they stand on the screen: beside each other or, where these don't fit, in two strips.
// Frozen ones stay when the rest scrolls sideways.
#pragma once

#include "toolkit/grid/column.h"
#include "toolkit/grid/columnwidths.h"

class GridColumns {
public:
    void set(std::vector<ColumnRules> columns);
    int count() const { return int(rules.size()); }
    const ColumnRules &operator[](int column) const { return rules[std::size_t(column)]; }

    void show(int column, bool shown);
    // Shows the empty ones, too, that `divide` has left out.
    void findOrder();
    // Freezes so many of the first shown columns, and some more where half of the room is left then.
    void freeze(int number, int moreIfRoom) { wanted = number, welcome = moreIfRoom; }

    void setNeeds(const std::vector<ColumnNeed> &needs);
    // Decides whether the shown columns need two strips. Before they do, empty ones are left out.
    void divide(int room);
    // Gives the columns their widths and places.
    void arrange(int room);
    void scrollTo(int x) { scrolled = x; }
    int totalWidth() const;
    int frozenWidth() const;
    // What the shown columns would like to have beside each other.
    int wantedWidth() const { return widths.front().wanted(); }

    // The shown columns from left to right, and from the upper strip to the lower one.
    const std::vector<int> &shown() const { return order; }
    bool hasTwoStrips() const { return second < order.size(); }
    bool isBelow(int column) const;
    bool isFrozen(int column) const;
    int left(int column) const;
    int width(int column) const { return widthsOf(column)[column]; }
    // The column at a distance from the left edge, or -1.
    int at(int x, bool below = false) const;

    // The user's own widths, see ColumnWidths.
    void chooseWidth(int column, int width) { widthsOf(column).choose(column, width); }
    void rememberWidth(int column) const { widthsOf(column).remember(); }
    bool haveChosenWidths() const;
    void forgetWidths();

private:
    std::vector<int> strip(bool below) const;
    std::size_t bestBreak() const;
    const ColumnWidths &widthsOf(int column) const;
    ColumnWidths &widthsOf(int column) { return const_cast<ColumnWidths &>(std::as_const(*this).widthsOf(column)); }
    void findFrozen(int room);

    std::vector<ColumnRules> rules;
    // Of all columns beside each other, then of each strip if they may have two.
    std::vector<ColumnWidths> widths = std::vector<ColumnWidths>(1);
    std::vector<int> lefts;
    std::vector<int> order;
    std::size_t second = 0;                  // where the lower strip begins in this order, or its end
    int wanted = 0, welcome = 0, frozen = 0; // of columns
    int scrolled = 0;
};
