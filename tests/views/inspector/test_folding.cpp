// When the pane "Nemovitost" takes room from the documents.
#include "inspector/selection.h"
#include "support/own_settings.h"
#include "support/test_frame.h"
#include "views/inspector/install.h"

#include <gtest/gtest.h>

#include <QAbstractButton>
#include <QApplication>
#include <QDockWidget>

namespace {

struct Window : TestFrame {
    Window()
    {
        installInspector(shell);
        frame.resize(1366, 768);
        frame.show();
        openValuation();
    }
    ~Window() { g_Selected.Reset(); }

    void openValuation()
    {
        g_Selected.Reset();
        shell.SetMode(FrameMode::NoValuation);
        shell.SetMode(FrameMode::Valuation);
    }
    bool showsAfterSelecting(quint32 sheet)
    {
        g_Selected.select({781118, sheet});
        QApplication::processEvents();
        return pane().isVisible();
    }
    bool showsAfterLink()
    {
        notices::send(Notice::OpenInspector);
        return pane().isVisible();
    }
    bool showsAfterSelectingSale()
    {
        g_Selected.selectPrices({.members = {{}}});
        QApplication::processEvents();
        return pane().isVisible();
    }
    QDockWidget &pane() { return *frame.findChild<QDockWidget *>("Inspector"); }
    void closePane()
    {
        for (auto *button : pane().findChildren<QAbstractButton *>())
            if (button->accessibleName() == "Zavřít panel")
                button->click();
    }
};

} // namespace

TEST(InspectorPane, IsFoldedUntilTheFirstSelectionAndThenAsTheUserLeavesIt)
{
    const OwnSettings settings;
    {
        Window window;
        EXPECT_FALSE(window.pane().isVisible());
        notices::send(Notice::RefreshInspector); // of nothing
        EXPECT_FALSE(window.pane().isVisible());
        window.frame.resize(960, 540);
        EXPECT_FALSE(window.showsAfterSelecting(1)) << "the documents need the room";
        window.frame.resize(1366, 768);
        EXPECT_TRUE(window.showsAfterSelecting(1));
        window.openValuation();
        EXPECT_FALSE(window.pane().isVisible());
        EXPECT_TRUE(window.showsAfterSelecting(1));
        window.closePane();
        EXPECT_FALSE(window.showsAfterSelecting(2));
        window.frame.resize(960, 540);
        EXPECT_TRUE(window.showsAfterLink());
        window.closePane();
        EXPECT_TRUE(window.showsAfterSelectingSale()) << "the first one, which the pane puts into the analysis";
        window.closePane();
        EXPECT_FALSE(window.showsAfterSelectingSale());
    }
    Window nextDay;
    EXPECT_FALSE(nextDay.showsAfterSelecting(1));
    nextDay.pane().toggleViewAction()->trigger();
    EXPECT_TRUE(nextDay.pane().isVisible());
    nextDay.frame.resize(960, 540);
    nextDay.openValuation();
    EXPECT_TRUE(nextDay.showsAfterSelecting(1)) << "who wants it in a narrow window opens it once";
}
