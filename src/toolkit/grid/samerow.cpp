#include "toolkit/grid/samerow.h"

#include <algorithm>

using Rows = std::deque<GridRow>;
using Likeness = bool (*)(const GridRow &, const GridRow &);

bool showTheSame(const GridRow &a, const GridRow &b)
{
    return a.id == b.id && a.data == b.data && std::ranges::equal(a.cells, b.cells, {}, &Cell::value, &Cell::value);
}

// Numbers that can't be edited are worked out, and may change in all rows at once.
static bool haveTheSameEntries(const GridRow &a, const GridRow &b)
{
    const auto same = [](const Cell &x, const Cell &y) { return x.value == y.value || (x.isNumber() && !x.editable); };
    return a.id == b.id && a.data == b.data && std::ranges::equal(a.cells, b.cells, same);
}

// Counting from the unchanged ends first tells equal rows apart.
static int findLike(int row, const Rows &before, const Rows &now, Likeness alike)
{
    const auto [oldFirst, newFirst] = std::mismatch(before.begin(), before.end(), now.begin(), now.end(), alike);
    if (row < oldFirst - before.begin())
        return row;
    const auto [oldLast, newLast] = std::mismatch(before.rbegin(), std::reverse_iterator(oldFirst), now.rbegin(),
                                                  std::reverse_iterator(newFirst), alike);
    if (row >= oldLast.base() - before.begin())
        return row + int(now.size()) - int(before.size());
    const auto isIt = [&](const GridRow &other) { return alike(before[std::size_t(row)], other); };
    if (std::count_if(newFirst, newLast.base(), isIt) != 1)
        return -1;
    return int(std::find_if(newFirst, newLast.base(), isIt) - now.begin());
}

// The list is as long as it was, and no other row has moved into this place.
static bool hasChangedInPlace(int row, const Rows &before, const Rows &now)
{
    if (before.size() != now.size())
        return false;
    const auto isThere = [&](const GridRow &old) { return showTheSame(old, now[std::size_t(row)]); };
    for (std::size_t other = 0; other < before.size(); ++other)
        if (isThere(before[other]) && !showTheSame(before[other], now[other]))
            return false;
    return true;
}

int findAgain(int row, const Rows &before, const Rows &now)
{
    if (const quint64 id = before[std::size_t(row)].id) {
        const auto found = std::ranges::find(now, id, &GridRow::id);
        return found == now.end() ? -1 : int(found - now.begin());
    }
    for (const Likeness alike : {showTheSame, haveTheSameEntries})
        if (const int found = findLike(row, before, now, alike); found >= 0)
            return found;
    return hasChangedInPlace(row, before, now) ? row : -1;
}
