// The grid of all tables and lists: cells of many kinds, tall rows, captions, trees with check boxes, sums that stay
// in sight, sorting, filters, and editing as in a spreadsheet.
//
// A list of records is told once where its records are, and is refreshed after they have changed:
//
//     grid->setColumns({...}); // see toolkit/grid/column.h
//     grid->setRecords([this]() -> auto & { return vynosova().Pronajate; });
//     ...
//     grid->refresh();
//
// Rows of different kinds are filled by hand:
//
//     grid->refill([&] {
//         grid->addCaption("Zástavní právo");
//         GridRow &row = grid->addRow(relation.id);
//         row.lines = 3;
//         row[0] = "C";
//         row[1] = relation.name;
//         row[1].icons = {look::icon("dialog-warning")};
//     });
#pragma once

#include "toolkit/grid/celleditor.h"
#include "toolkit/grid/columns.h"
#include "toolkit/grid/rows.h"

#include <QAbstractScrollArea>

#include <map>
#include <memory>
#include <set>

class GridHeader;

class Grid : public QAbstractScrollArea {
    Q_OBJECT

public:
    explicit Grid(QWidget *parent = nullptr);
    ~Grid() override;

    // ---- columns
    void setColumns(std::vector<ColumnRules> columns);
    void showColumn(int column, bool shown);
    // So many of the first shown columns stay when the others scroll sideways.
    void setFrozenColumns(int number);

    // ---- how the grid behaves
    // A click on a heading sorts.
    void setSorting(bool on) { canSort = on; }
    void sortBy(int column, Qt::SortOrder order = Qt::AscendingOrder);
    void setMultiSelection(bool on) { manySelected = on; }
    // The heading's menu hides and shows columns.
    void setColumnChooser(bool on) { canChooseColumns = on; }
    void setHeaderVisible(bool visible);
    // Rows that belong to a caption are moved in like those of a tree.
    void setIndentBelowCaptions(bool on) { rows.indentsBelowCaptions = on; }

    // ---- rows that show records
    // The function returns the list itself, or a list of pointers. It is called whenever the records are needed, so
    // they may move. The second function, if given, completes a row: its id, its lines, its ground.
    template <class Lookup> void setRecords(Lookup lookup);
    template <class Lookup, class Complete> void setRecords(Lookup lookup, Complete complete);
    // Takes the records' present values; the selection and the place in the list stay.
    void refresh();

    // ---- rows filled by hand
    void refill(const std::function<void()> &addRows);
    GridRow &addRow(quint64 id = 0, int level = 0);
    GridRow &addCaption(const QString &text, int level = 0);
    // A row of sums, which stays above all others.
    GridRow &addSums();

    int rowCount() const { return int(rows.all.size()); }
    // A row to look at or to change; the grid shows the change by itself.
    GridRow &row(int index);
    GridRow &sums(int index = 0);
    // The row with that id, or -1.
    int rowOf(quint64 id) const;
    // False for rows that a filter hides.
    bool passesFilters(int row) const;
    // The texts of a column over all rows, sorted by Czech rules.
    QStringList textsOf(int column) const;

    // ---- selection; a change from here isn't signalled
    int currentRow() const { return current.row; }
    int currentColumn() const { return current.column; }
    quint64 currentId() const;
    std::vector<int> selectedRows() const; // from top to bottom
    void select(int row);
    bool selectId(quint64 id);
    void clearSelection();

    // ---- cells
    // Opens the cell for editing where it can be edited.
    bool edit(int row, int column);
    // Where a cell stands in the viewport.
    QRect cellRect(int row, int column) const;

signals: // of what the user does
    void selectionChanged();
    void doubleClicked(int row);
    void edited(int row, int column); // also a ticked box; the row is -1 when the heading ticked all
    void menuRequested(int row, const QPoint &place);
    void filtered();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    bool viewportEvent(QEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    friend class GridHeader;

    struct Spot {
        int row = -1, column = -1;
        bool operator==(const Spot &) const = default;
    };
    struct Records {
        std::function<void(const std::function<void(void *)> &visit)> each;
        std::function<void *(int)> at;
        std::function<void(void *, GridRow &)> complete;
    };

    // What is selected, by ids or, in grids without them, by places.
    struct Selection {
        std::set<quint64> ids;
        std::set<int> places;
        quint64 currentId = 0;
        Spot current;
    };

    // rows
    GridRow newRow() const;
    void addRecord(void *record);
    void fillSums();
    void *recordOf(int row) const; // null when the list has become shorter meanwhile
    Selection selection() const;
    void restore(const Selection &selection);

    // layout
    void touch(); // the layout is found again before the next painting
    void arrange();
    int heightOf(const GridRow &row) const;
    int sumsHeight() const;
    int positionOf(int row) const;
    int positionAt(int y) const;
    int indentOf(const GridRow &row, int column) const;
    Spot spotAt(const QPoint &point) const;
    void scrollTo(const Spot &spot);

    // painting
    void paintRow(QPainter &painter, const GridRow &row, int index, int top, const QRect &exposed);
    void paintArrow(QPainter &painter, const GridRow &row, const QRect &place);

    // what the user does
    void moveTo(const Spot &spot, Qt::KeyboardModifiers modifiers);
    void moveBy(int rows, Qt::KeyboardModifiers modifiers);
    void moveSideways(bool right);
    void setSelected(const std::function<bool(int row, bool selected)> &rule);
    bool pressPart(const Spot &spot, const QPoint &point);
    void expand(int row, bool expanded);
    void toggleCheck(const Spot &spot);
    void setCheck(const Spot &spot, Qt::CheckState state);
    void clickCell(const Spot &spot, int icon);
    bool activate(const Spot &spot);
    bool pressSpace();
    bool typeInto(const QKeyEvent *event);
    void storeTyped(const Spot &spot, const QString &typed);
    void announceEdit(const Spot &spot);
    void editorClosed(bool store, CellEditor::Leave leave);
    void goOn(CellEditor::Leave leave); // and edits there
    Spot spotAfter(CellEditor::Leave leave, bool onlyEditable) const;
    void copySelection() const;
    QString tipAt(const QPoint &point) const;
    const Cell *cellAt(const Spot &spot) const;

    // heading
    void chooseFilter(int column);
    Qt::CheckState checkOfAll(int column) const;
    void checkAll(int column);
    void resizeColumn(int column, int width);
    QString filterTextOf(int row, int column) const;

    GridColumns columns;
    GridRows rows;
    std::deque<GridRow> sumRows;
    Records records;
    GridSorting sorting;
    std::map<int, std::set<QString>> filters; // the texts that pass, by column

    GridHeader *header;
    std::unique_ptr<CellEditor> editor;
    Spot edits;
    std::vector<int> tops; // of the shown rows, and the end of the last one

    Spot current, pressed, hovered;
    int anchor = -1; // where a selection with Shift begins
    bool canSort = false, manySelected = false, canChooseColumns = false;
    bool isSheet = false; // has cells that the keyboard must reach one by one
    bool isArranged = false;
};

template <class Lookup> void Grid::setRecords(Lookup lookup)
{
    setRecords(lookup, nullptr);
}

template <class Lookup, class Complete> void Grid::setRecords(Lookup lookup, Complete complete)
{
    using Item = std::remove_reference_t<decltype(lookup()[0])>;
    using Record = std::remove_const_t<std::remove_pointer_t<Item>>;
    static_assert(std::is_pointer_v<Item> || std::is_reference_v<decltype(lookup())>, "the grid needs the list itself");
    static constexpr auto addressOf = [](Item &item) -> void * {
        if constexpr (std::is_pointer_v<Item>)
            return const_cast<Record *>(item);
        else
            return const_cast<Record *>(&item);
    };
    records.each = [lookup](const std::function<void(void *)> &visit) {
        for (auto &item : lookup())
            visit(addressOf(item));
    };
    records.at = [lookup](int index) -> void * {
        auto &&list = lookup();
        return std::size_t(index) < std::size(list) ? addressOf(list[std::size_t(index)]) : nullptr;
    };
    records.complete = {};
    if constexpr (!std::same_as<Complete, std::nullptr_t>)
        records.complete = [complete](void *record, GridRow &row) {
            complete(*static_cast<const Record *>(record), row);
        };
    refresh();
}
