#include "toolkit/grid/columns.h"

#include <algorithm>

// How much wider than described the columns are: the least shows a date in a column of 65.
static constexpr double leastGrowth = 1.19, mostGrowth = 1.4;

void GridColumns::set(std::vector<ColumnRules> columns)
{
    rules = std::move(columns);
    places.assign(rules.size(), {});
    order.clear();
}

void GridColumns::resize(int column, int width)
{
    places[std::size_t(column)].chosen = std::max(width, 16);
}

void GridColumns::arrange(int room)
{
    order.clear();
    int described = 0, chosen = 0;
    for (int column = 0; column < count(); ++column) {
        if (rules[std::size_t(column)].hidden)
            continue;
        order.push_back(column);
        chosen += places[std::size_t(column)].chosen;
        if (!places[std::size_t(column)].chosen)
            described += rules[std::size_t(column)].width;
    }
    const double growth = std::clamp(double(room - chosen) / std::max(described, 1), leastGrowth, mostGrowth);

    int left = 0;
    Place *stretched = nullptr;
    for (const int column : order) {
        Place &place = places[std::size_t(column)];
        place.width = place.chosen ? place.chosen : int(rules[std::size_t(column)].width * growth);
        left += place.width;
        if (rules[std::size_t(column)].stretches && !place.chosen)
            stretched = &place;
    }
    if (stretched)
        stretched->width += std::max(0, room - left);

    left = 0;
    for (const int column : order) {
        places[std::size_t(column)].left = left;
        left += places[std::size_t(column)].width;
    }
}

int GridColumns::totalWidth() const
{
    return order.empty() ? 0 : places[std::size_t(order.back())].left + width(order.back());
}

int GridColumns::leastWidth() const
{
    int described = 0;
    for (const ColumnRules &column : rules)
        described += column.hidden ? 0 : column.width;
    return int(described * leastGrowth);
}

int GridColumns::frozenWidth() const
{
    const int number = std::min(frozen, int(order.size()));
    return number == 0
               ? 0
               : places[std::size_t(order[std::size_t(number) - 1])].left + width(order[std::size_t(number) - 1]);
}

int GridColumns::next(int column, int step) const
{
    const auto found = std::find(order.begin(), order.end(), column);
    const auto position = found - order.begin() + step;
    return position < 0 || position >= std::ssize(order) ? -1 : order[std::size_t(position)];
}

bool GridColumns::isFrozen(int column) const
{
    return places[std::size_t(column)].left < frozenWidth();
}

int GridColumns::left(int column) const
{
    const int left = places[std::size_t(column)].left;
    return isFrozen(column) ? left : left - scrolled;
}

int GridColumns::at(int x) const
{
    if (x >= frozenWidth())
        x += scrolled;
    for (const int column : order)
        if (x >= places[std::size_t(column)].left && x < places[std::size_t(column)].left + width(column))
            return column;
    return -1;
}
