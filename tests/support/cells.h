// Works with the cells of tables as a person does, who tells a column by its heading:
//
//     typeInCell(grid(tab, "Ceny"), 0, "Výměra", "12,5");
//     EXPECT_EQ(cellText(grid(tab, "Ceny"), 0, "Cena"), "1 250");
#pragma once

#include "support/controls.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/grid/grid.h"

#include <QScrollBar>

inline Grid &grid(const QWidget &tab, const ControlName &name)
{
    return *control<Grid>(tab, name);
}

// A column by its number or its heading: "Od", or "Nájemce: Od" where that of its group tells it from another.
class ColumnName {
public:
    ColumnName(int number)
        : number(number)
    {
    }
    ColumnName(const char *heading)
        : heading(heading)
    {
    }
    int in(const Grid &grid) const
    {
        if (heading.isEmpty())
            return number;
        const QStringList headings = grid.headings();
        std::vector<int> found;
        for (int column = 0; column < headings.size(); ++column)
            if (headings[column] == heading || headings[column].endsWith(": " + heading))
                found.push_back(column);
        if (found.size() != 1)
            throw std::runtime_error(QString("%1 columns are called \"%2\" among \"%3\"")
                                         .arg(found.size())
                                         .arg(heading, headings.join("\", \""))
                                         .toStdString());
        return found.front();
    }

private:
    int number = 0;
    QString heading;
};

// For its colours, its icons and what a click does.
inline const Cell &cellOf(const Grid &grid, int row, const ColumnName &column)
{
    return grid.row(row)[column.in(grid)];
}

inline QString cellText(const Grid &grid, int row, const ColumnName &column)
{
    return cellOf(grid, row, column).text();
}

// What the row of sums says below a column.
inline QString sumText(Grid &grid, const ColumnName &column)
{
    return grid.sums()[column.in(grid)].text();
}

inline QStringList textsOf(const Grid &grid, const ColumnName &column)
{
    QStringList texts;
    for (int row = 0; row < grid.rowCount(); ++row)
        texts += cellText(grid, row, column);
    return texts;
}

inline void clickCell(Grid &grid, int row, const ColumnName &column)
{
    const auto place = [&] { return grid.cellRect(row, column.in(grid)); };
    grid.select(row);
    QScrollBar &sideways = *grid.horizontalScrollBar();
    sideways.setValue(sideways.value() + place().right() - grid.viewport()->width());
    QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, place().center());
}

// The bin at the end of a row.
inline void clickBin(Grid &grid, int row)
{
    clickCell(grid, row, int(grid.headings().size()) - 1);
}

// False for a cell that can't be edited.
inline bool openCell(Grid &grid, int row, const ColumnName &column)
{
    return grid.edit(row, column.in(grid));
}

// Opens the cell and puts the text in, without Enter.
inline QLineEdit *beginCell(Grid &grid, int row, const ColumnName &column, const QString &text)
{
    if (openCell(grid, row, column))
        for (QLineEdit *box : grid.findChildren<QLineEdit *>())
            if (box->isVisibleTo(&grid)) {
                box->selectAll();
                box->insert(text);
                return box;
            }
    ADD_FAILURE() << "nothing can be typed into row " << row << ", column " << column.in(grid);
    return nullptr;
}

inline void typeInCell(Grid &grid, int row, const ColumnName &column, const QString &text)
{
    if (beginCell(grid, row, column, text)) {
        EXPECT_TRUE(takeOverInput(&grid));
    }
}

inline void chooseInCell(Grid &grid, int row, const ColumnName &column, const QString &text)
{
    ASSERT_TRUE(openCell(grid, row, column));
    grid.findChildren<QComboBox *>().last()->setCurrentText(text);
    EXPECT_TRUE(takeOverInput(&grid));
}
