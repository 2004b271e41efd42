#include "reports/table.h"

TableColumn figures(const QString &title)
{
    TableColumn column(title);
    column.isFigures = true;
    return column;
}

TableColumn sized(TableColumn column, int width)
{
    column.width = width;
    return column;
}

static bool spansTable(const Table::Row &row)
{
    return row.kind == Table::Row::Group || row.kind == Table::Row::Note;
}

void Table::add(Row::Kind kind, QStringList cells)
{
    Q_ASSERT(cells.size() <= columns.size());
    for (QString &cell : cells)
        cell = cell.trimmed();
    if (std::ranges::all_of(cells, &QString::isEmpty))
        return;
    Row row = {kind, cells};
    if (!spansTable(row))
        row.cells.resize(columns.size());
    rows += row;
}

Table Table::withoutEmptyParts() const
{
    Table printed = *this;
    printed.rows.clear();
    for (qsizetype i = 0; i < rows.size(); ++i) {
        const bool isFollowed = i + 1 < rows.size() && rows[i + 1].kind != Row::Group && rows[i + 1].kind != Row::Sum;
        if (rows[i].kind != Row::Group || isFollowed)
            printed.rows += rows[i];
    }
    for (qsizetype column = columns.size() - 1; column >= 0 && printed.columns.size() > 1; --column) {
        const auto fills = [&](const Row &row) { return !spansTable(row) && !row.cells[column].isEmpty(); };
        if (std::ranges::any_of(printed.rows, fills))
            continue;
        printed.columns.removeAt(column);
        for (Row &row : printed.rows)
            if (!spansTable(row))
                row.cells.removeAt(column);
    }
    return printed;
}
