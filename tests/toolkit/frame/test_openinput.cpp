// One rule for boxes and cells, whichever way the user leaves them.
#include "support/test_user.h"
#include "toolkit/forms/formview.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/forms/tabview.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/framewindow.h"
#include "toolkit/grid/grid.h"

#include <QAbstractButton>
#include <QApplication>
#include <QLineEdit>
#include <QTabBar>
#include <QTest>

#include <gmock/gmock.h>

using testing::IsEmpty;

namespace {

struct Price {
    double amount = 1234.567;
    DateDMY day = {1, 2, 2020};
};
enum Id { Amount = 1, Day, Table, Check, Button, Name };

struct PriceView : MyFormView {
    PriceView(std::vector<Price> &prices, int &effects)
    {
        form.record([&prices] { return &prices[0]; });
        form.edit(Amount, "Cena", &Price::amount).grouped(2);
        form.edit(Day, "Dne", &Price::day);
        grid->setRecords([&prices]() -> auto & { return prices; },
                         {GridColumn<Price>("Cena", 80, &Price::amount).edit()});
        form.add(Table, {}, grid);
        form.check(Check, "Platí");
        form.button(Button, "Spočítat", {}, [&effects] { ++effects; });
        form.edit(Name, "Název");
        form.DataToControls();
    }
    Grid *grid = new Grid;
    using MyFormView::form;
};

// The parameter is the control that is typed into.
class OpenInputTest : public testing::TestWithParam<Id> {
protected:
    OpenInputTest()
    {
        commands.on(save, [this] { ++effects; });
        documents.add({.name = "Prices", .create = [this](const QString &) {
                           tabs = new TabView;
                           tabs->addPage(1, "Ceny", {}, [this] { return view = new PriceView(prices, effects); });
                           tabs->addPage(2, "Další", {}, [] { return new QWidget; });
                           return tabs;
                       }});
        window.resize(900, 800);
        window.show();
        documents.open("Prices");
        window.commands().refresh();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    }

    QLineEdit *type(const QString &text)
    {
        if (GetParam() == Table)
            view->grid->edit(0, 0);
        else
            view->form[GetParam()].setFocus();
        auto *box = qobject_cast<QLineEdit *>(QApplication::focusWidget());
        box->selectAll();
        QTest::keyClicks(box, text);
        return box;
    }
    // Both begin as another value would.
    QString good() const { return GetParam() == Day ? "15.3.25" : "2500,-"; }
    QString bad() const { return GetParam() == Day ? "1.3.20255" : "1.500,50"; }
    bool hasGood() const { return prices[0].amount == 2500 || prices[0].day == DateDMY{15, 3, 2025}; }
    bool isAsBefore() const { return prices[0].amount == Price().amount && prices[0].day == Price().day; }

    static void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        QTest::keyClick(QApplication::focusWidget(), key, modifiers);
    }
    void click(Id id) { QTest::mouseClick(view->form[id].widget(), Qt::LeftButton, {}, QPoint(8, 8)); }
    static void settle()
    {
        QApplication::processEvents();
        QApplication::processEvents();
    }

    // Each way out of the input; true when it had its effect.
    std::vector<std::pair<const char *, std::function<bool()>>> waysOut()
    {
        const auto counted = [this](auto action) {
            return [this, action] {
                const int before = effects;
                action();
                return effects > before;
            };
        };
        return {
            {"a command", counted([this] { window.commands().run(save); })},
            {"its shortcut", counted([] { press(Qt::Key_S, Qt::ControlModifier); })},
            {"a button", counted([this] { click(Button); })},
            {"a check box",
             [this] {
                 click(Check);
                 return view->form[Check].widget<QAbstractButton>()->isChecked();
             }},
            {"another box",
             [this] {
                 view->form[Name].setFocus();
                 settle();
                 return view->form[Name].widget()->hasFocus();
             }},
            {"another tab",
             [this] {
                 QTest::mouseClick(tabs->tabBar(), Qt::LeftButton, {}, tabs->tabBar()->tabRect(1).center());
                 const bool hasTurned = tabs->currentPage() == 2;
                 tabs->showPage(1);
                 return hasTurned;
             }},
            {"closing", [this] { return documents.closeAll(); }},
        };
    }

    static constexpr CommandId save = ID_POSUDEK_SAVE_LOCAL;
    std::vector<Price> prices{1};
    int effects = 0;
    TestUser user;
    Commands commands;
    Documents documents{commands};
    FrameWindow window{documents, Ribbon::Main};
    TabView *tabs = nullptr;
    PriceView *view = nullptr;
};

} // namespace

TEST_P(OpenInputTest, EscThatLeavesTheRibbonsLettersDropsNothing)
{
    type(good());
    press(Qt::Key_F10);
    press(Qt::Key_Escape);
    EXPECT_TRUE(takeOverInput());
    EXPECT_TRUE(hasGood());
}

INSTANTIATE_TEST_SUITE_P(Controls, OpenInputTest, testing::Values(Amount, Day, Table));

TEST_P(OpenInputTest, IsTakenOverOnEveryWayOut)
{
    for (const auto &[name, leave] : waysOut()) {
        prices[0] = {};
        view->form.DataToControls();
        view->grid->refresh();
        type(good());
        EXPECT_TRUE(leave()) << name;
        EXPECT_TRUE(hasGood()) << name;
    }
    settle();
    EXPECT_THAT(user.heard, IsEmpty());
}

TEST_P(OpenInputTest, IsRefusedOnceAndStaysAsTyped)
{
    const QPointer<QLineEdit> box = type(bad());
    for (const auto &[name, leave] : waysOut()) {
        user.heard.clear();
        EXPECT_FALSE(leave()) << name;
        settle();
        EXPECT_EQ(user.heard.size(), 1) << name;
        ASSERT_TRUE(box && box->hasFocus()) << name;
        EXPECT_EQ(box->selectedText(), bad()) << name;
        EXPECT_TRUE(isAsBefore()) << name;
    }
    user.heard.clear();
    press(Qt::Key_Escape);
    EXPECT_TRUE(window.commands().run(save));
    EXPECT_THAT(user.heard, IsEmpty());
    EXPECT_TRUE(isAsBefore());
}

TEST_P(OpenInputTest, IsKeptWhileTheUserTypesOn)
{
    const QPointer<QLineEdit> box = type(good());
    keepInput();
    EXPECT_TRUE(hasGood());
    view->form.DataToControls();
    view->grid->refresh();
    ASSERT_TRUE(box && box->hasFocus());
    QTest::keyClicks(box, "5");
    EXPECT_EQ(box->text(), good() + "5");
    keepInput();
    EXPECT_TRUE(isAsBefore());
    EXPECT_THAT(user.heard, IsEmpty());
}

TEST_P(OpenInputTest, GoesOnAfterTheCommandThatSaves)
{
    commands.letTypeOn(save);
    const QPointer<QLineEdit> box = type(good());
    press(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(effects, 1);
    EXPECT_TRUE(hasGood());
    ASSERT_TRUE(box && box->hasFocus());
    const CommandId sign = ID_POSUDEK_SAVED;
    commands.on(sign, [this] { ++effects; });
    commands.letTypeOn(sign);
    window.commands().refresh();
    QTest::mouseClick(window.findChild<QAbstractButton *>(commandNames[sign]), Qt::LeftButton);
    EXPECT_EQ(effects, 2);
    ASSERT_TRUE(box && box->hasFocus()) << "after a click in the ribbon, too";
    press(Qt::Key_Backspace);
    EXPECT_EQ(box->text(), good().chopped(1));
    type(bad());
    press(Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(effects, 2) << "a text that can't be read";
    EXPECT_EQ(user.heard.size(), 1);
}

TEST_P(OpenInputTest, CountsInEveryWindow)
{
    FrameWindow *torn = documents.tearOff(tabs, {});
    ASSERT_TRUE(QTest::qWaitForWindowActive(torn));
    const QPointer<QLineEdit> box = type(bad());
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    EXPECT_THAT(user.heard, IsEmpty()) << "looking into another window is no leaving";
    EXPECT_FALSE(window.commands().run(save));
    EXPECT_TRUE(QTest::qWaitFor([&] { return box->hasFocus(); }));
    EXPECT_EQ(user.heard.size(), 1);
}

TEST_P(OpenInputTest, IsNotLostSilentlyWhenTheProgramHidesIt)
{
    type(bad());
    tabs->showPage(2);
    settle();
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(isAsBefore());
    EXPECT_TRUE(window.commands().run(save));
}
