#include "toolkit/grid/columns.h"

#include <algorithm>

void GridColumns::set(std::vector<ColumnRules> columns)
{
    rules = std::move(columns);
    widths.set(rules);
    lefts.assign(rules.size(), 0);
    order.clear();
}

void GridColumns::arrange(int room)
{
    order.clear();
    for (int column = 0; column < count(); ++column)
        if (!rules[std::size_t(column)].hidden)
            order.push_back(column);
    widths.fit(order, room);
    int left = 0;
    for (const int column : order) {
        lefts[std::size_t(column)] = left;
        left += width(column);
    }
    findFrozen(room);
}

// Frozen columns that fill the window would keep the others out of sight for good.
void GridColumns::findFrozen(int room)
{
    constexpr int leastToScroll = 120;
    frozen = wanted + welcome;
    if (frozenWidth() > room / 2)
        frozen = wanted;
    while (frozen > 0 && frozenWidth() > room - leastToScroll)
        --frozen;
}

int GridColumns::totalWidth() const
{
    return order.empty() ? 0 : lefts[std::size_t(order.back())] + width(order.back());
}

int GridColumns::frozenWidth() const
{
    const int number = std::min(frozen, int(order.size()));
    return number == 0 ? 0 : lefts[std::size_t(order[std::size_t(number) - 1])] + width(order[std::size_t(number) - 1]);
}

bool GridColumns::isFrozen(int column) const
{
    return lefts[std::size_t(column)] < frozenWidth();
}

int GridColumns::left(int column) const
{
    const int left = lefts[std::size_t(column)];
    return isFrozen(column) ? left : left - scrolled;
}

int GridColumns::at(int x) const
{
    if (x >= frozenWidth())
        x += scrolled;
    for (const int column : order)
        if (x >= lefts[std::size_t(column)] && x < lefts[std::size_t(column)] + width(column))
            return column;
    return -1;
}
