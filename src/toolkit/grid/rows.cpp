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

// ---- filling

void GridRows::clear()
{
    all.clear();
    sums.clear();
    forgetSums();
}

void GridRows::reset()
{
    clear();
    filters.clear();
    sorting = {};
    holdsOrder = false;
}

GridRow GridRows::newRow() const
{
    GridRow row;
    row.cells().reserve(std::size_t(columns.count()));
    for (int column = 0; column < columns.count(); ++column)
        row.cells().push_back(columns[column].cell);
    return row;
}

GridRow &GridRows::add(quint64 id, int level)
{
    holdsOrder = false;
    forgetSums();
    GridRow &row = all.emplace_back(newRow());
    row.id = id;
    row.level = level;
    return row;
}

GridRow &GridRows::addSums()
{
    GridRow &row = sums.emplace_back(newRow());
    row.setGround(look::Colour::YellowMark);
    for (Cell &cell : row.cells()) {
        cell.icons.clear();
        cell.bold = true;
    }
    return row;
}

void GridRows::fillCell(Cell &cell, int column, void *record) const
{
    for (const auto &fill : columns[column].fill)
        fill(record, cell);
}

void GridRows::fill(GridRow &row, void *record) const
{
    for (int column = 0; column < columns.count(); ++column)
        fillCell(row[column], column, record);
    if (records.complete)
        records.complete(record, row);
}

void GridRows::addWithoutCells(void *record)
{
    GridRow &row = all.emplace_back();
    row.columns = columns.count();
    row.makeCell = [this, index = int(all.size()) - 1](int column) {
        Cell cell = columns[column].cell;
        if (void *present = recordOf(index))
            fillCell(cell, column, present);
        return cell;
    };
    if (records.complete)
        records.complete(record, row);
}

void GridRows::readRecords()
{
    if (makesCellsOnDemand)
        records.each([this](void *record) { addWithoutCells(record); });
    else
        records.each([this](void *record) { fill(add(0, 0), record); });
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

// ---- sums

QVariant GridRows::totalOf(const std::vector<int> &rows, int column) const
{
    qint64 wholes = 0;
    std::optional<long double> reals; // thousands of rows must not add up their rounding errors
    for (const int row : rows) {
        const Cell &cell = all[std::size_t(row)][column];
        if (cell.value.typeId() == QMetaType::Double)
            reals = reals.value_or(0) + cell.value.toDouble();
        else if (cell.isNumber())
            wholes += cell.value.toLongLong();
    }
    return reals ? QVariant(double(*reals + wholes)) : QVariant(wholes);
}

void GridRows::sumUp()
{
    if (std::exchange(hasSums, true))
        return;
    std::vector<int> summed;
    for (int column = 0; column < columns.count(); ++column)
        if (columns[column].addsUp || columns[column].sum)
            summed.push_back(column);
    if (summed.empty())
        return;
    std::vector<int> passing;
    std::vector<void *> passingRecords;
    for (int row = 0; row < int(all.size()); ++row)
        if (void *record = recordOf(row); record && !all[std::size_t(row)].caption && passesFilters(row)) {
            passing.push_back(row);
            passingRecords.push_back(record);
        }
    GridRow &total = sums.empty() ? addSums() : sums.front();
    for (const int column : summed) {
        if (columns[column].sum)
            columns[column].sum(passingRecords, total[column]);
        else
            total[column] = totalOf(passing, column);
    }
}

// ---- order

void GridRows::arrange()
{
    sumUp();
    findDepths();
    if (holdsOrder && !isTree())
        return;
    if (isTree())
        for (int column = 0; column < columns.count(); ++column)
            updateParentChecks(column);
    shown.clear();
    for (int row = 0; row < int(all.size());) {
        if (row == openRow || passesFilters(row))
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
        values.push_back(
            all[std::size_t(row)].with(sorting.column, [row](const Cell &cell) { return sortValue(row, cell); }));
    if (sorting.order == Qt::AscendingOrder)
        std::stable_sort(values.begin(), values.end());
    else
        std::stable_sort(values.begin(), values.end(), [](const auto &a, const auto &b) { return b < a; });
    std::transform(values.begin(), values.end(), shown.begin(), [](const SortValue &value) { return value.row; });
}

void GridRows::setFilter(int column, const std::optional<std::set<QString>> &texts)
{
    holdsOrder = false;
    filters.erase(column);
    if (texts)
        filters[column] = *texts;
    forgetSums();
}

void GridRows::clearFilters()
{
    holdsOrder = false;
    filters.clear();
    forgetSums();
}

QString GridRows::filterTextOf(int row, int column) const
{
    const auto &text = columns[column].filterText;
    const void *record = text ? recordOf(row) : nullptr;
    return record ? text(const_cast<void *>(record)) : all[std::size_t(row)].with(column, std::mem_fn(&Cell::text));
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
    anyMovedIn = anyBelowCaption = false;
    const GridRow *above = nullptr;
    for (GridRow &row : all) {
        const auto level = std::size_t(row.level);
        below.resize(level + 2, below.back());
        row.depth = below[level];
        below[level + 1] = row.depth + (!row.caption || nestsCaptions ? 1 : 0);
        anyMovedIn |= row.depth > 0;
        anyBelowCaption |= above && above->caption && row.level > above->level;
        above = &row;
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

void GridRows::checkAll(int column)
{
    const auto &proposes = columns[column].proposes;
    std::vector<int> boxes, toTick;
    for (int row = 0; row < int(all.size()); ++row)
        if (const auto check = all[std::size_t(row)][column].check) {
            boxes.push_back(row);
            if (check != Qt::Checked && (!proposes || proposes(recordOf(row))))
                toTick.push_back(row);
        }
    for (const int row : toTick.empty() ? boxes : toTick) {
        all[std::size_t(row)][column].check = toTick.empty() ? Qt::Unchecked : Qt::Checked;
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

QVariant GridRows::storedValue(int row, int column) const
{
    const ColumnRules &rules = columns[column];
    Cell cell = all[std::size_t(row)][column];
    if (records.at && rules.write)
        rules.fill.front()(records.at(row), cell);
    return cell.value;
}

void GridRows::store(int row, int column, const QVariant &value)
{
    const ColumnRules &rules = columns[column];
    void *record = recordOf(row);
    Cell cell = all[std::size_t(row)][column];
    cell = value;
    if (!records.at)
        all[std::size_t(row)][column] = cell;
    else if (rules.write)
        rules.write(record, cell);
    if (rules.writeFormulaValue)
        rules.writeFormulaValue(record, typedFormula(value.toString()).value.toDouble());
    if (records.at) // the row is known again by what it shows
        fill(all[std::size_t(row)], record);
    forgetSums();
}
