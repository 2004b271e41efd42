#include "toolkit/grid/columnwidths.h"

#include "toolkit/grid/column.h"

#include <QCryptographicHash>
#include <QSettings>

#include <algorithm>

// How much wider than described the columns are: the least shows a date in a column of 65.
static constexpr double leastGrowth = 1.19, mostGrowth = 1.4;
static constexpr int narrowest = 16, widest = 4000;
// So much wider than described a column gets for a single word; others, as addresses of web pages, are broken.
static constexpr double mostForAWord = 1.7;

const ColumnRules &ColumnWidths::rulesOf(int column) const
{
    return (*rules)[std::size_t(column)];
}

// ---- fitting

int ColumnWidths::total() const
{
    int sum = 0;
    for (const int column : shown)
        sum += widths[std::size_t(column)];
    return sum;
}

int ColumnWidths::wanted() const
{
    int described = 0;
    for (int column = 0; column < int(widths.size()); ++column)
        described += rulesOf(column).hidden ? 0 : rulesOf(column).width;
    return int(described * leastGrowth);
}

std::vector<int> ColumnWidths::stretchingAfter(int column) const
{
    std::vector<int> found = shown;
    std::erase_if(found, [&](int other) { return other <= column || !rulesOf(other).stretches; });
    return found;
}

int ColumnWidths::wordOf(int column) const
{
    const auto place = std::size_t(column);
    const int most = int(rulesOf(column).width * mostForAWord);
    return !way.keepsWords || place >= needs.size() ? 0 : std::min(needs[place].word, most);
}

// How much the columns can give away.
int ColumnWidths::slackOf(const std::vector<int> &columns) const
{
    int slack = 0;
    for (const int column : columns)
        slack +=
            std::max(0, widths[std::size_t(column)] - std::max(rulesOf(column).width / way.leastPart, wordOf(column)));
    return slack;
}

// Wide columns gain most, and those with the most slack lose most.
void ColumnWidths::widen(const std::vector<int> &columns, int more)
{
    share(more, columns,
          [this, gains = more > 0](int column) { return gains ? widths[std::size_t(column)] : slackOf({column}); });
}

void ColumnWidths::share(int more, const std::vector<int> &columns, const std::function<int(int column)> &weightOf)
{
    int weights = 0;
    for (const int column : columns)
        weights += weightOf(column);
    for (const int column : columns) {
        const int weight = weightOf(column);
        const int part = weight == 0 ? 0 : more * weight / weights;
        widths[std::size_t(column)] += part;
        more -= part;
        weights -= weight;
    }
}

int ColumnWidths::lackOf(int column) const
{
    const auto place = std::size_t(column);
    return isChosen(column) || place >= needs.size() ? 0 : std::max(0, needs[place].whole - widths[place]);
}

int ColumnWidths::excessOf(int column) const
{
    const auto place = std::size_t(column);
    if (isChosen(column) || place >= needs.size())
        return 0;
    const int least = needs[place].mayGrow ? int(rulesOf(column).width * leastGrowth) : narrowest;
    return std::max(0, widths[place] - std::max(needs[place].whole, least));
}

int ColumnWidths::excess() const
{
    int sum = 0;
    for (const int column : shown)
        sum += excessOf(column);
    return sum;
}

void ColumnWidths::takeExcess(int pixels)
{
    share(-pixels, shown, [this](int column) { return excessOf(column); });
}

// Those that lack little are the first to be whole.
void ColumnWidths::fillCutColumns()
{
    std::vector<int> lacking = shown;
    std::ranges::sort(lacking, {}, [this](int column) { return lackOf(column); });
    int left = excess();
    const int all = left;
    for (std::size_t place = 0; place < lacking.size(); ++place) {
        const int part = std::min(lackOf(lacking[place]), left / int(lacking.size() - place));
        widths[std::size_t(lacking[place])] += part;
        left -= part;
    }
    takeExcess(all - left);
}

// Whole words matter more than wide columns, and columns in sight more than whole words.
const ColumnWidths::Way ColumnWidths::waysToFit[] = {{true, 2, false}, {true, 2, true},   {true, 3, false},
                                                     {true, 3, true},  {false, 2, false}, {false, 2, true}};

bool ColumnWidths::fitBy(const Way &newWay)
{
    way = newWay;
    widenByDescription();
    const std::vector<int> stretching = stretchingAfter(-1);
    const int wantedEnd = heedsChoice ? overhang : 0;
    const int end = room + std::min(wantedEnd, 0);
    const int spare = end - total();
    if (spare <= 0 && wantedEnd > 0)
        return false;
    widen(stretching, std::max(spare, -slackOf(stretching)));
    const int missing = std::max(0, total() - end);
    if (missing > (way.narrowsAll ? excess() : 0))
        return false;
    takeExcess(missing);
    fillCutColumns();
    return true;
}

void ColumnWidths::fit(const std::vector<int> &shownColumns, int newRoom, int frozen)
{
    shown = shownColumns;
    room = newRoom;
    heedsChoice = true;
    if (std::ranges::any_of(waysToFit, [this](const Way &each) { return fitBy(each); }))
        return;
    // Who had all columns in sight when he chose their widths wants that in a narrower window, too.
    if (overhang <= 0 && areChosen() && canFit(shownColumns, newRoom))
        return;
    // A table that has to be scrolled anyway gains nothing by narrow columns.
    heedsChoice = true;
    way = {};
    widenByDescription();
    // What is frozen takes no room from the rest, and leaves it what it doesn't need itself.
    const auto middle = shownColumns.begin() + std::min(frozen, int(shownColumns.size()));
    shown.assign(middle, shownColumns.end());
    fillCutColumns();
    shown.assign(shownColumns.begin(), middle);
    fillCutColumns();
    takeExcess(excess());
    shown = shownColumns;
}

bool ColumnWidths::canFit(const std::vector<int> &shownColumns, int newRoom)
{
    shown = shownColumns;
    room = newRoom;
    heedsChoice = false;
    return std::ranges::any_of(waysToFit, [this](const Way &each) { return fitBy(each); });
}

bool ColumnWidths::canFitWell(const std::vector<int> &shownColumns, int newRoom, bool mayNarrowAll)
{
    return canFit(shownColumns, newRoom) && way.keepsWords && way.leastPart == Way().leastPart
           && (mayNarrowAll || !way.narrowsAll);
}

void ColumnWidths::widenByDescription()
{
    int left = room, described = 0;
    const auto chosenFor = [this](int column) { return heedsChoice ? chosen[std::size_t(column)] : 0; };
    for (const int column : shown) {
        left -= chosenFor(column);
        described += chosenFor(column) ? 0 : rulesOf(column).width;
    }
    const double growth = std::clamp(double(left) / std::max(described, 1), leastGrowth, mostGrowth);
    for (const int column : shown) {
        const int own = chosenFor(column);
        widths[std::size_t(column)] = own ? own : std::max(int(rulesOf(column).width * growth), wordOf(column));
    }
}

// ---- the user's widths

void ColumnWidths::choose(int column, int width)
{
    const bool didFit = total() <= room;
    widths[std::size_t(column)] = std::clamp(width, narrowest, widest);
    const std::vector<int> stretching = stretchingAfter(column);
    if (const int spare = room - total(); spare > 0 || didFit)
        widen(stretching, std::max(spare, -slackOf(stretching)));
    for (const int each : shown)
        chosen[std::size_t(each)] = widths[std::size_t(each)];
    overhang = total() - room;
}

bool ColumnWidths::areChosen() const
{
    return std::ranges::any_of(chosen, [](int width) { return width != 0; });
}

// Columns that a later version describes otherwise begin anew.
QString ColumnWidths::setting() const
{
    QCryptographicHash name(QCryptographicHash::Md5);
    for (const ColumnRules &column : *rules)
        name.addData((column.title + '\t' + QString::number(column.width) + '\n').toUtf8());
    if (strip > 0)
        name.addData(QByteArray::number(strip));
    return "ColumnWidths/" + name.result().toHex();
}

void ColumnWidths::set(const std::vector<ColumnRules> &columns, int newStrip)
{
    rules = &columns;
    strip = newStrip;
    shown.clear();
    widths.assign(columns.size(), 0);
    chosen = widths;
    overhang = 0;
    const QVariantList kept = QSettings().value(setting()).toList();
    if (kept.size() != std::ssize(columns) + 1)
        return;
    for (std::size_t column = 0; column < columns.size(); ++column)
        chosen[column] = std::clamp(kept[qsizetype(column)].toInt(), 0, widest);
    overhang = std::clamp(kept.last().toInt(), -widest, widest);
}

void ColumnWidths::remember() const
{
    QSettings().setValue(setting(), QVariantList(chosen.begin(), chosen.end()) << overhang);
}

void ColumnWidths::forget()
{
    QSettings().remove(setting());
    std::ranges::fill(chosen, 0);
    overhang = 0;
}
