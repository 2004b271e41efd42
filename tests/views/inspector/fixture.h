// The inspector's pane over a valuation, read as lines of text.
#pragma once

#include "foundation/notices.h"
#include "pricedata/loaded.h"
#include "support/sample_valuation.h"
#include "toolkit/grid/grid.h"
#include "views/inspector/inspector.h"

#include <QAction>
#include <QTest>

#include <gmock/gmock.h>

class Inspector : public testing::Test {
protected:
    Inspector() { pane.resize(300, 600); }
    ~Inspector() override
    {
        g_Selected.Reset();
        setLoadedPriceData({});
        QCoreApplication::processEvents(); // no notice reaches the next test
    }

    // A sheet that no file holds, with an entry in the valuation's list.
    static LV_Item &addSheet(quint32 KU, quint32 LV)
    {
        LoadedSheets &sheets = *g_Posudek.sheets;
        sheets.list.LV.push_back({.KU = KU, .LV = LV});
        LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
        sheet.KU_Kod = KU;
        sheet.LV_Cislo = LV;
        return sheet;
    }

    void show(const SelectedObject &selected)
    {
        g_Selected = selected;
        pane.ShowSelection();
    }
    void show(const PropertyKey &property) { show(SelectedObject{.property = property}); }

    // "[caption]", "[closed caption]+" or "name: value", with " !" for a warning and " *" for what is highlighted.
    QString line(int index) const
    {
        const GridRow &row = std::as_const(grid).row(index);
        if (row.caption)
            return '[' + row[0].text() + (row.expanded ? "]" : "]+");
        const look::Colour ground = row[1].ground;
        return row[0].text() + ": " + row[1].text() + (ground == look::Colour::RedMark ? " !" : "")
               + (ground == look::Colour::GreenMark ? " *" : "");
    }
    // The outermost captions, joined by "|".
    QString groups() const
    {
        QStringList captions;
        for (int index = 0; index < grid.rowCount(); ++index)
            if (grid.row(index).level == 0)
                captions += grid.row(index)[0].text();
        return captions.join('|');
    }
    // What the first group of that caption holds: a line for each row, moved in by a blank for each level.
    QString group(const QString &caption) const
    {
        int index = 0;
        while (index < grid.rowCount() && !(grid.row(index).caption && grid.row(index)[0].text() == caption))
            ++index;
        if (index == grid.rowCount())
            return "no such group";
        const int level = grid.row(index).level + 1;
        QString text;
        while (++index < grid.rowCount() && grid.row(index).level >= level)
            text += QString(grid.row(index).level - level, ' ') + line(index) + '\n';
        return text;
    }

    // Presses Enter on the first row whose line begins so, and lets the notices arrive.
    void activate(const QString &beginning)
    {
        int index = 0;
        while (index < grid.rowCount() && !line(index).startsWith(beginning))
            ++index;
        ASSERT_LT(index, grid.rowCount()) << qPrintable(beginning);
        grid.select(index);
        QTest::keyClick(&grid, Qt::Key_Return);
        QCoreApplication::processEvents();
        pane.ShowSelection();
    }

    // The addresses of the buttons that are enabled.
    QStringList links() const
    {
        QStringList addresses;
        for (const QAction *action : pane.findChildren<QAction *>())
            if (action->isEnabled() && action->data().isValid())
                addresses += action->data().toString();
        return addresses;
    }

    QString tipOfLink(const QString &text) const
    {
        const auto actions = pane.findChildren<QAction *>();
        const auto found = std::ranges::find(actions, text, &QAction::text);
        return found != actions.end() ? (*found)->toolTip() : QString();
    }

    static constexpr quint32 brtnice = 612952, poruba = 715174;

    SampleValuation sample{SampleValuation::Empty};
    CPropertiesWnd pane;
    Grid &grid = *pane.findChild<Grid *>();
};
