// All rows of a grid: where their cells come from, and which of them are shown in which order.
#pragma once

#include "toolkit/grid/columns.h"
#include "toolkit/grid/records.h"

#include <deque>
#include <map>
#include <optional>
#include <set>

struct GridSorting {
    int column = -1; // none
    Qt::SortOrder order = Qt::AscendingOrder;
};

class GridRows {
public:
    explicit GridRows(const GridColumns &columns)
        : columns(columns)
    {
    }

    std::deque<GridRow> all, sums;
    std::vector<int> shown; // positions in all, from top to bottom
    GridRecords records;    // unset for rows that are filled by hand
    GridSorting sorting;
    bool nestsCaptions = false;
    bool makesCellsOnDemand = false;
    int openRow = -1;        // no filter hides it while the user types into it
    bool holdsOrder = false; // while he goes from cell to cell, no row runs away to where its new value belongs

    // ---- filling
    void clear();
    // Takes the rows, filters and sorting away, for other columns.
    void reset();
    GridRow &add(quint64 id, int level);
    GridRow &addSums();
    void readRecords();
    // What the functions of the columns get: the row's record, or the row itself. Null when it is gone.
    void *recordOf(int row) const;
    int rowOf(quint64 id) const;

    // ---- sums
    void forgetSums() { hasSums = false; }
    // Fills in what the columns sum up, unless that still holds.
    void sumUp();

    // ---- order
    // Finds the shown rows again. A tree and rows under captions keep their order.
    void arrange();
    void setFilter(int column, const std::optional<std::set<QString>> &texts);
    void clearFilters();
    bool isFiltered() const { return !filters.empty(); }
    bool isFiltered(int column) const { return filters.contains(column); }
    bool passesFilters(int row) const;
    QStringList textsOf(int column) const;

    // ---- trees
    // True for rows that others belong to.
    bool isParent(int row) const;
    // True when any row belongs to another one or to a caption.
    bool isTree() const;
    // True when rows are moved in below others, which then have arrows before them.
    bool hasArrows() const { return anyMovedIn; }
    // True when rows belong to a caption, which then has an arrow, too.
    bool captionsOpen() const { return anyBelowCaption; }

    // ---- what the user changes
    // Ticks a row with all that belong to it. Parents show whether all, some or none of their rows are ticked.
    void check(int row, int column, Qt::CheckState state);
    // Ticks the rows that the column proposes, or unticks all once these are ticked.
    void checkAll(int column);
    Qt::CheckState checkOfAll(int column) const;
    // The value in the row's record, which its cell may show otherwise, as a text for a code.
    QVariant storedValue(int row, int column) const;
    void store(int row, int column, const QVariant &value);

private:
    GridRow newRow() const;
    QString filterTextOf(int row, int column) const;
    int endOf(int row) const;
    void findDepths();
    void sort();
    void updateParentChecks(int column);
    void writeCheck(int row, int column);
    void addWithoutCells(void *record);
    void fillCell(Cell &cell, int column, void *record) const;
    void fill(GridRow &row, void *record) const;
    QVariant totalOf(const std::vector<int> &rows, int column) const;

    const GridColumns &columns;
    std::map<int, std::set<QString>> filters; // the texts that pass, by column
    bool anyMovedIn = false, anyBelowCaption = false, hasSums = false;
};
