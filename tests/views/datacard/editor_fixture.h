// The cards of support/cards_fixture.h in the program's main window, worked with as a person does:
//
//     CardTab &tab = openTab(house, TabId::Areas);
//     type(tab, "Dokončení stavby", "80");             // views/valuation/controls.h
//     typeInCell(grid(tab, "Plochy"), 0, "Výměra", "12,5*7");
//     EXPECT_EQ(shown(tab, "Cena celkem"), "4 650 000");
#pragma once

#include "support/cards_fixture.h"
#include "valuation/methodology.h"
#include "views/datacard/cardtab.h"
#include "views/datacard/cardwindow.h"
#include "views/datacard/install.h"
#include "views/shell/shell.h"
#include "views/valuation/controls.h"

#include <QScrollBar>

#include <map>

inline Grid &grid(const QWidget &tab, const ControlName &name)
{
    return *control<Grid>(tab, name);
}

inline QString shown(const QWidget &tab, const ControlName &name)
{
    return control<QLineEdit>(tab, name)->text();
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

inline QString cellText(const Grid &grid, int row, const ColumnName &column)
{
    return grid.row(row)[column.in(grid)].text();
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

class EditorFixture : public CardsFixture {
protected:
    EditorFixture()
    {
        addCardWindows(shell);
        frame.resize(1366, 768);
        frame.show();
        settle();
        notices::receive(Notice::ValuesChanged, &shell,
                         [this](const ValuesNotice &data) { told.values.push_back(data.onlyOf); });
        notices::receive(Notice::SelectedCard, &shell,
                         [this](const PropertyNotice &data) { told.selected.push_back(data.property); });
        notices::receive(Notice::PropertyListChanged, &shell, [this] { ++told.lists; });
    }
    ~EditorFixture() override
    {
        abandonInput(&frame);
        documents.closeAll();
        settle();
    }

    // Lets posted notices arrive, and those that they cause, and closed windows go.
    static void settle()
    {
        for (int round = 0; round < 4; ++round) {
            QApplication::processEvents();
            QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        }
    }

    // Null when it isn't open.
    View_DKarta_Tabs *windowOf(const PropertyKey &property, bool future = false) const
    {
        return static_cast<View_DKarta_Tabs *>(
            documents.find(View_DKarta_Tabs::kind, View_DKarta_Tabs::documentKey(keyOf(property, future))));
    }

    // Opens the card as the list of properties does, and goes to one of its tabs.
    CardTab &openTab(const PropertyKey &property, TabId id = TabId::Information, bool future = false)
    {
        settle();
        notices::send(Notice::OpenDataCard, {.property = property});
        View_DKarta_Tabs *window = windowOf(property, future);
        if (!window || !window->isPageVisible(int(id)))
            throw std::runtime_error("no such tab");
        documents.activate(window);
        window->showPage(int(id));
        settle();
        return *window->currentTab();
    }

    // After a test changed g_Posudek.metodika->
    static void applyMethodology()
    {
        notices::send(Notice::CardMethodsChanged);
        notices::send(Notice::CardsChanged);
        settle();
    }

    Commands commands;
    Documents documents{commands};
    FrameWindow frame{documents, Ribbon::Main};
    Shell shell{frame};
    struct {
        std::vector<quint64> values; // of which property, or 0
        std::vector<PropertyKey> selected;
        int lists = 0;
    } told;
};
