// The one way in which people add and delete rows of a grid: by a button, by a bin in each row, by the keys Insert and
// Delete, and by the grid's menu.
//
//     auto *rows = new RowCommands(grid, {.caption = "Výdaje",
//                                         .add = [this] { expenses().emplace_back(); },
//                                         .remove = [this](int row) { removeExpense(row); }});
//     const std::vector columns = {..., rows->bin<Vydaj>()};
//     rows->addButton(form);
//
// The cursor lands in the new row, where something is still to be filled in. The user is asked before anything is
// deleted. The grid is refreshed after both; who fills its rows by hand does so in his functions.
#pragma once

#include "toolkit/grid/column.h"

#include <QObject>

class Form;
class FormItem;
class Grid;
class QAction;

struct RowRules {
    QString caption;                          // of the question: the table's name
    std::function<void()> add;                // appends a row, or several, or tells why it doesn't
    std::function<void(int row)> remove;      // either may be left out
    std::function<bool(int row)> mayRemove;   // where some rows have to stay
    std::function<QString(int row)> question; // in place of the usual one, where a single row is deleted
    QString emptyText = "Řádek přidáte tlačítkem nebo klávesou Insert."; // while there is no row
};

class RowCommands : public QObject {
    Q_OBJECT
public:
    // The commands belong to the grid.
    RowCommands(Grid *grid, RowRules rules);

    FormItem &addButton(Form &form, int id = 0);
    // The column that deletes the row which is clicked.
    template <class R = GridRow> GridColumn<R> bin()
    {
        return GridColumn<R>("", 25).icon(binIcon).onClick([this](R &) { removeCurrent(); });
    }
    // For a table that is locked. While it has no row, people read the reason there.
    void setEnabled(bool enabled, const QString &whyNot = {});

    void add();
    void removeSelected();

private:
    static constexpr char binIcon[] = "edit-delete";

    QAction *addAction(const QString &text, const QString &icon, Qt::Key key, void (RowCommands::*run)());
    void removeCurrent();
    void remove(std::vector<int> rows);

    Grid *grid;
    const RowRules rules;
    QAction *adding = nullptr, *removing = nullptr;
    bool isEnabled = true;
    QString reason; // why it isn't
};
