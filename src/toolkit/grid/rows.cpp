#include "toolkit/grid/rows.h"

#include "foundation/formula/formula.h"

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

// ---- filling

void GridRows::clear()
{
    all.clear();
    sums.clear();
}

void GridRows::reset()
{
    clear();
    filters.clear();
    sorting = {};
}

GridRow GridRows::newRow() const
{
    GridRow row;
    row.cells.reserve(std::size_t(columns.count()));
    for (int column = 0; column < columns.count(); ++column)
        row.cells.push_back(columns[column].cell);
    return row;
}

GridRow &GridRows::add(quint64 id, int level)
{
    GridRow &row = all.emplace_back(newRow());
    row.id = id;
    row.level = level;
    return row;
}

GridRow &GridRows::addSums()
{
    GridRow &row = sums.emplace_back(newRow());
    row.setGround(look::Colour::YellowMark);
    for (Cell &cell : row.cells) {
        cell.icons.clear();
        cell.bold = true;
    }
    return row;
}

void GridRows::readRecords()
{
    records.each([this](void *record) {
        GridRow &row = add(0, 0);
        for (int column = 0; column < columns.count(); ++column)
            for (const auto &fill : columns[column].fill)
                fill(record, row[column]);
        if (records.complete)
            records.complete(record, row);
    });
    GridRow *total = nullptr;
    for (int column = 0; column < columns.count(); ++column)
        if (columns[column].sum) {
            total = total ? total : &addSums();
            columns[column].sum((*total)[column]);
        }
}

void *GridRows::recordOf(int row) const
{
    return records.at ? records.at(row) : const_cast<GridRow *>(&all[std::size_t(row)]);
}

int GridRows::rowOf(quint64 id) const
{
    const auto found = std::find_if(all.begin(), all.end(), [id](const GridRow &row) { return row.id == id; });
    return found == all.end() ? -1 : int(found - all.begin());
}

// ---- order

void GridRows::arrange()
{
    findDepths();
    if (isTree())
        for (int column = 0; column < columns.count(); ++column)
            updateParentChecks(column);
    shown.clear();
    for (int row = 0; row < int(all.size());) {
        if (passesFilters(row))
            shown.push_back(row);
        row = all[std::size_t(row)].expanded ? row + 1 : endOf(row);
    }
    if (sorting.column >= 0 && !isTree())
        sort();
}

void GridRows::sort()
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

void GridRows::setFilter(int column, const std::optional<std::set<QString>> &texts)
{
    filters.erase(column);
    if (texts)
        filters[column] = *texts;
}

QString GridRows::filterTextOf(int row, int column) const
{
    const auto &text = columns[column].filterText;
    const void *record = text ? recordOf(row) : nullptr;
    return record ? text(const_cast<void *>(record)) : all[std::size_t(row)][column].text();
}

bool GridRows::passesFilters(int row) const
{
    return std::all_of(filters.begin(), filters.end(),
                       [&](const auto &filter) { return filter.second.contains(filterTextOf(row, filter.first)); });
}

QStringList GridRows::textsOf(int column) const
{
    std::set<QString> texts;
    for (int row = 0; row < int(all.size()); ++row)
        texts.insert(filterTextOf(row, column));
    QStringList sorted(texts.begin(), texts.end());
    std::sort(sorted.begin(), sorted.end(), [](const QString &a, const QString &b) { return compareNames(a, b) < 0; });
    return sorted;
}

// ---- trees

bool GridRows::isParent(int row) const
{
    const auto next = std::size_t(row) + 1;
    return next < all.size() && all[next].level > all[next - 1].level;
}

// The first row after this one that doesn't belong to it.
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

// ---- what the user changes

void GridRows::check(int row, int column, Qt::CheckState state)
{
    for (int each = row, end = endOf(row); each < end; ++each)
        if (Cell &cell = all[std::size_t(each)][column]; cell.check)
            cell.check = state;
    updateParentChecks(column);
    writeCheck(row, column);
}

void GridRows::checkAll(int column, Qt::CheckState state)
{
    for (int row = 0; row < int(all.size()); ++row)
        if (Cell &cell = all[std::size_t(row)][column]; cell.check) {
            cell.check = state;
            writeCheck(row, column);
        }
}

Qt::CheckState GridRows::checkOfAll(int column) const
{
    bool ticked = false, open = false;
    for (const GridRow &row : all)
        if (const auto check = row[column].check) {
            ticked |= check != Qt::Unchecked;
            open |= check != Qt::Checked;
        }
    return !ticked ? Qt::Unchecked : open ? Qt::PartiallyChecked : Qt::Checked;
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

void GridRows::writeCheck(int row, int column)
{
    void *record = records.at ? records.at(row) : nullptr;
    if (record && columns[column].write)
        columns[column].write(record, all[std::size_t(row)][column]);
}

QVariant GridRows::valueOf(const QString &typed, const Cell &cell, const ColumnRules &rules, void *record) const
{
    if (rules.isFormula)
        return EvaluateFormula(cell.grouped ? QString(typed).remove(' ') : typed);
    if (rules.onlyChoices && rules.keepsCode)
        for (const ComboItem &choice : rules.choices(record))
            if (choice.text == typed)
                return choice.id;
    return cell.valueOf(typed);
}

bool GridRows::store(int row, int column, const QString &typed)
{
    const ColumnRules &rules = columns[column];
    void *record = recordOf(row);
    Cell cell = all[std::size_t(row)][column];
    const QVariant value = record ? valueOf(typed, cell, rules, record) : QVariant();
    if (!value.isValid())
        return false;
    cell = value;
    if (!records.at)
        all[std::size_t(row)][column] = cell;
    else if (rules.write)
        rules.write(record, cell);
    if (rules.writeFormulaValue)
        rules.writeFormulaValue(record, EvaluateFormula(typed));
    return true;
}
