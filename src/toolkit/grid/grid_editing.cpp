// The open cell of a grid: how it opens, stays with its record, and leads on to the next one.

#include "foundation/user.h"
#include "toolkit/grid/grid.h"
#include "toolkit/grid/samerow.h"

#include <QApplication>
#include <QPointer>
#include <QTimer>

bool Grid::edit(int row, int column)
{
    if (!takeOverInput(this))
        return false;
    const Spot spot{row, column};
    const Cell *cell = row < rowCount() ? cellAt(spot) : nullptr;
    void *record = cell ? rows.recordOf(row) : nullptr;
    if (!record || !cell->editable || rows.all[std::size_t(row)].caption)
        return false;
    closeEditor();
    if (current != spot)
        select(row);
    current = spot;
    arrange();
    scrollTo(spot);
    const ColumnRules &rules = columns[column];
    editor = std::make_unique<CellEditor>(*cell, rows.storedValue(row, column), rules,
                                          rules.choices ? rules.choices(record) : ComboItems(), viewport());
    rows.openRow = row;
    rows.holdsOrder = true;
    openColumn = column;
    openList = rows.records.presentList();
    putRecordBack = {};
    // The list may have changed without anybody telling the grid yet.
    connect(editor.get(), &CellEditor::recordWanted, this, &Grid::refresh);
    connect(editor.get(), &CellEditor::valueEdited, this, &Grid::storeOpenCell);
    connect(editor.get(), &CellEditor::valueRestored, this, &Grid::restoreOpenCell);
    connect(editor.get(), &CellEditor::sightWanted, this, [this] {
        arrange();
        scrollTo({rows.openRow, openColumn});
    });
    connect(editor.get(), &CellEditor::closed, this, &Grid::editorClosed);
    editor->show(cellRect(row, column));
    return true;
}

void Grid::storeOpenCell(const QVariant &value)
{
    if (const auto &remember = columns[openColumn].remember; remember && !putRecordBack)
        putRecordBack = remember(rows.recordOf(rows.openRow));
    rows.store(rows.openRow, openColumn, value);
    announceEdit({rows.openRow, openColumn});
}

void Grid::restoreOpenCell(const QVariant &value)
{
    rows.store(rows.openRow, openColumn, value);
    announceEdit({rows.openRow, openColumn}, std::exchange(putRecordBack, {}));
}

void Grid::closeEditor()
{
    if (!editor)
        return;
    const std::unique_ptr<CellEditor> closing = std::move(editor);
    closing->close();
    if (window()->focusWidget() == closing->box())
        setFocus();
    closing->box()->hide();
    rows.openRow = -1;
    if (rows.isFiltered())
        touch();
}

void Grid::editorClosed(CellEditor::Leave leave)
{
    const Spot next = leave == CellEditor::Leave::Stay ? Spot() : spotAfter(leave, true);
    closeEditor();
    arrange();
    // Opened again, the last cell would be overwritten by what is meant for the next control.
    const bool isTab = leave == CellEditor::Leave::Next || leave == CellEditor::Leave::Previous;
    if (isTab && next == current)
        QAbstractScrollArea::focusNextPrevChild(leave == CellEditor::Leave::Next);
    else if (positionOf(next.row) >= 0)
        goTo(next);
    if (QApplication::mouseButtons() == Qt::NoButton)
        return releaseOrder();
    // A click is on its way, and must hit the row that it was aimed at.
    QTimer::singleShot(0, this, [this] {
        if (pressed.row < 0)
            releaseOrder();
    });
}

void Grid::releaseOrder()
{
    if (!editor && std::exchange(rows.holdsOrder, false))
        touch();
}

// What the cell has stored may change its whole row: at once, or later, when its value still stands there.
bool Grid::expectsChange(const GridRow &before) const
{
    const Cell *now = rows.openRow < rowCount() ? cellAt({rows.openRow, openColumn}) : nullptr;
    return isAnnouncing || (editor->hasStored() && now && now->value == before[openColumn].value);
}

void Grid::followOpenCell(const std::deque<GridRow> &before, bool heldOrder)
{
    if (rows.records.presentList() != openList)
        return loseOpenCell();
    const int row = findAgain(rows.openRow, before, rows.all, expectsChange(before[std::size_t(rows.openRow)]));
    if (row < 0)
        return loseOpenCell();
    rows.holdsOrder = heldOrder && row == rows.openRow && before.size() == rows.all.size();
    rows.openRow = current.row = anchor = row;
    setSelected([row](int each, bool) { return each == row; });
}

// The message waits until whoever fills the grid has finished.
void Grid::loseOpenCell()
{
    if (editor->isUnstored() || (editor->hasStored() && !isAnnouncing)) {
        const QString message =
            QString("Tabulka se změnila a řádek, do kterého jste psali, v ní nelze s jistotou najít.\r\n\r\n%1: %2")
                .arg(editor->isUnstored() ? "Nezapsáno" : "Dosud zapsáno", editor->text());
        QMetaObject::invokeMethod(
            qApp, [message] { user::warn(message); }, Qt::QueuedConnection);
    }
    closeEditor();
}

void Grid::announceEdit(const Spot &spot, const std::function<void(void *record)> &afterAction)
{
    const QPointer<Grid> self(this);
    const auto action = columns[spot.column].edited;
    void *record = spot.row < 0 ? nullptr : rows.recordOf(spot.row);
    const bool wasAnnouncing = std::exchange(isAnnouncing, true);
    if (action && record)
        action(record);
    if (self && afterAction)
        refresh(); // the action may have moved the record
    if (self && afterAction && editor)
        afterAction(rows.recordOf(rows.openRow));
    if (self)
        emit edited(spot.row, spot.column);
    if (self) {
        touch();
        refresh();
        isAnnouncing = wasAnnouncing;
    }
}

// The next cell in reading order, or only among those that can be edited; the current one when there is none.
Grid::Spot Grid::spotAfter(CellEditor::Leave leave, bool onlyEditable) const
{
    ensureArranged();
    using Leave = CellEditor::Leave;
    const std::vector<int> &order = columns.shown();
    const int width = int(order.size()), end = width * int(rows.shown.size());
    const int rowStart = positionOf(current.row) * width;
    const int column = int(std::find(order.begin(), order.end(), current.column) - order.begin());
    const bool forward = leave == Leave::Right || leave == Leave::Next || leave == Leave::First;
    const int step = leave == Leave::Up ? -width : leave == Leave::Down ? width : forward ? 1 : -1;
    int place = leave == Leave::First ? rowStart - 1 : leave == Leave::Last ? rowStart + width : rowStart + column;
    while ((place += step) >= 0 && place < end) {
        const Spot spot{rows.shown[std::size_t(place / width)], order[std::size_t(place % width)]};
        if (std::abs(step) == 1 && ownerOf(rows.all[std::size_t(spot.row)], spot.column) != spot.column)
            continue;
        if (!onlyEditable || std::abs(step) > 1 || cellAt(spot)->editable || cellAt(spot)->tabStop)
            return spot;
    }
    return current;
}

void Grid::goTo(const Spot &spot)
{
    moveTo(spot, Qt::NoModifier);
    edit(current.row, current.column);
}

// ---- new and deleted rows

// Opens the row's first cell that can be edited. A filter that would hide the row goes.
void Grid::enterRow(int row)
{
    if (!passesFilters(row)) {
        rows.clearFilters();
        touch();
        emit filtered();
    }
    reveal(row);
    arrange();
    setFocus();
    const std::vector<int> &shown = columns.shown();
    const auto first = std::ranges::find_if(shown, [&](int column) { return cellAt({row, column})->editable; });
    goTo({row, first == shown.end() ? shown.front() : *first});
}

// Selects the row that stands there now, or else the last one.
void Grid::moveToPosition(int position)
{
    arrange();
    clearSelection();
    if (rows.shown.empty())
        emit selectionChanged();
    else
        moveTo({rows.shown[std::min(std::size_t(position), rows.shown.size() - 1)], current.column}, Qt::NoModifier);
}
