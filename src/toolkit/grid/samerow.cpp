#include "toolkit/grid/samerow.h"

#include <algorithm>

using Rows = std::deque<GridRow>;
using Likeness = bool (*)(const GridRow &, const GridRow &);

bool showTheSame(const GridRow &a, const GridRow &b)
{
    return a.data == b.data && std::ranges::equal(a.cells(), b.cells(), {}, &Cell::value, &Cell::value);
}

// Numbers that can't be edited are worked out, and may change in all rows at once.
static bool haveTheSameEntries(const GridRow &a, const GridRow &b)
{
    const auto same = [](const Cell &x, const Cell &y) { return x.value == y.value || (x.isNumber() && !x.editable); };
    return a.data == b.data && std::ranges::equal(a.cells(), b.cells(), same);
}

// What can't be entered may only tell a row's place, as a running number does, and so can't tell moved rows apart.
bool haveTheSameInputs(const GridRow &a, const GridRow &b)
{
    const auto isInput = [](const Cell &cell) { return cell.editable || cell.tabStop; };
    const auto same = [&](const Cell &x, const Cell &y) { return x.value == y.value || (!isInput(x) && !isInput(y)); };
    return std::ranges::equal(a.cells(), b.cells(), same);
}

// In a list of the same length, the row may have gone to another place, or another row come to its own.
static bool mayHaveMoved(std::size_t row, const Rows &before, const Rows &now, Likeness alike)
{
    for (std::size_t other = 0; other < before.size(); ++other)
        if (other != row && !alike(before[other], now[other])
            && (alike(before[row], now[other]) || alike(before[other], now[row])))
            return true;
    return false;
}

static bool hasStayed(std::size_t row, const Rows &before, const Rows &now, bool isChangeExpected)
{
    return before.size() == now.size() && (isChangeExpected || haveTheSameEntries(before[row], now[row]))
           && !mayHaveMoved(row, before, now, showTheSame) && !mayHaveMoved(row, before, now, haveTheSameInputs);
}

static int findOnlyOne(const GridRow &wanted, const Rows &before, const Rows &now)
{
    const auto isAlike = [&](const GridRow &other) { return haveTheSameInputs(wanted, other); };
    if (std::ranges::count_if(before, isAlike) != 1 || std::ranges::count_if(now, isAlike) != 1)
        return -1;
    const auto found = std::ranges::find_if(now, isAlike);
    return haveTheSameEntries(wanted, *found) ? int(found - now.begin()) : -1;
}

int findAgain(int row, const Rows &before, const Rows &now, bool isChangeExpected)
{
    const GridRow &wanted = before[std::size_t(row)];
    if (wanted.id) {
        const auto found = std::ranges::find(now, wanted.id, &GridRow::id);
        return found == now.end() ? -1 : int(found - now.begin());
    }
    return hasStayed(std::size_t(row), before, now, isChangeExpected) ? row : findOnlyOne(wanted, before, now);
}

int followSelected(int row, const Rows &before, const Rows &now)
{
    const auto isAlike = [&](const GridRow &other) { return showTheSame(before[std::size_t(row)], other); };
    if (std::size_t(row) < now.size() && isAlike(now[std::size_t(row)]))
        return row;
    const auto found = std::ranges::find_if(now, isAlike);
    const bool hasMoved =
        found != now.end() && std::ranges::count_if(before, isAlike) == std::ranges::count_if(now, isAlike);
    return hasMoved ? int(found - now.begin()) : row;
}
