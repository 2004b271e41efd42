#include "toolkit/grid/rows.h"

#include <QCollatorSortKey>

#include <algorithm>

namespace {

// What a cell is sorted by, worked out once a row. Numbers stand before texts.
struct SortValue {
    int row;
    double number;
    std::optional<QCollatorSortKey> text;

    bool operator<(const SortValue &other) const
    {
        if (text && other.text)
            return text->compare(*other.text) < 0;
        if (text || other.text)
            return !text;
        return number < other.number;
    }
};

SortValue sortValue(int row, const Cell &cell)
{
    if (cell.sortKey)
        return {row, double(*cell.sortKey), {}};
    if (cell.isNumber())
        return {row, cell.value.toDouble(), {}};
    if (cell.isDate()) {
        const auto date = cell.value.value<DateDMY>();
        return {row, date.year * 10000.0 + date.month * 100 + date.day, {}};
    }
    if (cell.check && cell.isEmpty())
        return {row, double(*cell.check), {}};
    return {row, 0, nameSortKey(cell.value.toString())};
}

} // namespace

void GridRows::arrange(const GridSorting &sorting, const std::function<bool(int row)> &passesFilters)
{
    findDepths();
    shown.clear();
    for (int row = 0; row < int(all.size());) {
        if (passesFilters(row))
            shown.push_back(row);
        row = all[std::size_t(row)].expanded ? row + 1 : endOf(row);
    }
    if (sorting.column >= 0 && !isTree())
        sort(sorting);
}

void GridRows::findDepths()
{
    std::vector<int> below{0}; // the depth of the next row of each level
    anyMovedIn = false;
    for (GridRow &row : all) {
        const auto level = std::size_t(row.level);
        below.resize(level + 2, below.back());
        row.depth = below[level];
        below[level + 1] = row.depth + (!row.caption || indentsBelowCaptions ? 1 : 0);
        anyMovedIn |= row.depth > 0;
    }
}

void GridRows::sort(const GridSorting &sorting)
{
    std::vector<SortValue> values;
    values.reserve(shown.size());
    for (const int row : shown)
        values.push_back(sortValue(row, all[std::size_t(row)][sorting.column]));
    if (sorting.order == Qt::AscendingOrder)
        std::stable_sort(values.begin(), values.end());
    else
        std::stable_sort(values.begin(), values.end(), [](const auto &a, const auto &b) { return b < a; });
    std::transform(values.begin(), values.end(), shown.begin(), [](const SortValue &value) { return value.row; });
}

bool GridRows::isParent(int row) const
{
    return endOf(row) > row + 1;
}

int GridRows::endOf(int row) const
{
    const int level = all[std::size_t(row)].level;
    int end = row + 1;
    while (end < int(all.size()) && all[std::size_t(end)].level > level)
        ++end;
    return end;
}

bool GridRows::isTree() const
{
    return std::any_of(all.begin(), all.end(), [](const GridRow &row) { return row.level > 0 || row.caption; });
}

void GridRows::check(int row, int column, Qt::CheckState state)
{
    for (int each = row, end = endOf(row); each < end; ++each)
        if (Cell &cell = all[std::size_t(each)][column]; cell.check)
            cell.check = state;
    updateParentChecks(column);
}

void GridRows::updateParentChecks(int column)
{
    struct Below {
        bool ticked = false, open = false;
    };
    std::vector<Below> levels; // what the rows below the present one have, by their level
    for (auto row = all.rbegin(); row != all.rend(); ++row) {
        const auto level = std::size_t(row->level);
        levels.resize(std::max(levels.size(), level + 2));
        std::optional<Qt::CheckState> &check = (*row)[column].check;
        const Below below = std::exchange(levels[level + 1], {});
        if (check && (below.ticked || below.open))
            check = !below.open ? Qt::Checked : below.ticked ? Qt::PartiallyChecked : Qt::Unchecked;
        levels[level].ticked |= check && check != Qt::Unchecked;
        levels[level].open |= check && check != Qt::Checked;
    }
}
