#include "toolkit/grid/columns.h"

#include <algorithm>
#include <functional>
#include <numeric>

void GridColumns::set(std::vector<ColumnRules> columns)
{
    rules = std::move(columns);
    widths.assign(std::ranges::any_of(rules, &ColumnRules::mayGoBelow) ? 3 : 1, {});
    for (std::size_t strip = 0; strip < widths.size(); ++strip)
        widths[strip].set(rules, int(strip));
    lefts.assign(rules.size(), 0);
    findOrder();
}

void GridColumns::show(int column, bool shown)
{
    rules[std::size_t(column)].hidden = !shown;
    findOrder();
}

void GridColumns::findOrder()
{
    order.clear();
    for (int column = 0; column < count(); ++column)
        if (!rules[std::size_t(column)].hidden)
            order.push_back(column);
    second = order.size();
}

void GridColumns::setNeeds(const std::vector<ColumnNeed> &needs)
{
    for (ColumnWidths &each : widths)
        each.setNeeds(needs);
}

// ---- strips

std::vector<int> GridColumns::strip(bool below) const
{
    const auto middle = order.begin() + std::ptrdiff_t(second);
    return below ? std::vector(middle, order.end()) : std::vector(order.begin(), middle);
}

// Where the wider strip is narrowest.
std::size_t GridColumns::bestBreak() const
{
    const auto described = [this](auto from, auto to) {
        return std::accumulate(from, to, 0, [this](int sum, int column) { return sum + (*this)[column].width; });
    };
    std::size_t best = order.size();
    int least = described(order.begin(), order.end());
    for (std::size_t place = 1; place < order.size(); ++place) {
        // What would begin the lower strip may be hidden.
        const auto from = rules.begin() + order[place - 1] + 1, to = rules.begin() + order[place] + 1;
        const auto middle = order.begin() + std::ptrdiff_t(place);
        const int wider = std::max(described(order.begin(), middle), described(middle, order.end()));
        if (std::any_of(from, to, std::mem_fn(&ColumnRules::mayGoBelow)) && wider < least) {
            best = place;
            least = wider;
        }
    }
    return best;
}

void GridColumns::divide(int room)
{
    findOrder();
    if (widths.size() == 1 || widths.front().canFitWell(order, room))
        return;
    std::vector<int> telling = order;
    std::erase_if(telling, [this](int column) { return widths.front().isEmpty(column); });
    if (telling.size() < order.size() && widths.front().canFitWell(telling, room, true)) {
        order = std::move(telling);
        second = order.size();
        return;
    }
    second = bestBreak();
    if (!widths[1].canFit(strip(false), room) || !widths[2].canFit(strip(true), room)) // it must be scrolled anyway
        second = order.size();
}

bool GridColumns::isBelow(int column) const
{
    return hasTwoStrips() && column >= order[second];
}

const ColumnWidths &GridColumns::widthsOf(int column) const
{
    return widths[!hasTwoStrips() ? 0 : isBelow(column) ? 2 : 1];
}

// ---- places

void GridColumns::arrange(int room)
{
    for (const bool below : {false, true}) {
        const std::vector<int> columns = strip(below);
        if (columns.empty())
            continue;
        widthsOf(columns.front()).fit(columns, room, hasTwoStrips() ? 0 : wanted);
        int left = 0;
        for (const int column : columns) {
            lefts[std::size_t(column)] = left;
            left += width(column);
        }
    }
    findFrozen(room);
}

// Frozen columns that fill the window would keep the others out of sight for good, and where all are in sight there is
// nothing to hold.
void GridColumns::findFrozen(int room)
{
    constexpr int leastToScroll = 120;
    frozen = hasTwoStrips() || totalWidth() <= room ? 0 : wanted + welcome;
    if (frozenWidth() > room / 2)
        frozen = wanted;
    while (frozen > 0 && frozenWidth() > room - leastToScroll)
        --frozen;
}

int GridColumns::totalWidth() const
{
    int widest = 0;
    for (const int column : order)
        widest = std::max(widest, lefts[std::size_t(column)] + width(column));
    return widest;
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

int GridColumns::at(int x, bool below) const
{
    if (x >= frozenWidth())
        x += scrolled;
    for (const int column : order)
        if (isBelow(column) == below && x >= lefts[std::size_t(column)]
            && x < lefts[std::size_t(column)] + width(column))
            return column;
    return -1;
}

// ---- the user's widths

bool GridColumns::haveChosenWidths() const
{
    return std::ranges::any_of(widths, &ColumnWidths::areChosen);
}

void GridColumns::forgetWidths()
{
    std::ranges::for_each(widths, &ColumnWidths::forget);
}
