#include "toolkit/frame/framemode.h"
#include "toolkit/frame/ribbon.h"
#include "toolkit/frame/ribbonpage.h"
#include "toolkit/frame/ribbonpanel.h"
#include "toolkit/look/look.h"

#include <gmock/gmock.h>

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QMainWindow>
#include <QTabBar>
#include <QTest>
#include <QToolButton>

using testing::ElementsAre;
using testing::IsSupersetOf;

struct RibbonTest : testing::Test {
    RibbonTest()
    {
        look::apply(*qApp);
        const auto &all = commands.description().commands;
        for (auto command = all.begin(); command != all.end(); ++command)
            if (!command->hasMenu())
                commands.on(command.key(), [this, id = command.key()] { done.push_back(id); });
        offered.refresh();
        ribbon = new Ribbon(offered, Ribbon::Main);
        window.setMenuWidget(ribbon);
        window.resize(1366, 768);
        window.show();
        window.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    }

    QStringList tabs() const
    {
        QStringList texts;
        for (int tab = 0; tab < ribbon->tabBar()->count(); ++tab)
            texts += ribbon->tabBar()->tabText(tab);
        return texts;
    }

    // All that could hold what the user looks for, in a narrow window too.
    void expectPanelsFit(int category)
    {
        ribbon->setCurrentCategory(category);
        QCoreApplication::processEvents();
        for (const RibbonPanel *panel : ribbon->page()->allPanels())
            EXPECT_LE(panel->geometry().right(), ribbon->page()->width()) << category;
    }

    Commands commands;
    QMainWindow window;
    WindowCommands offered{commands, &window};
    Ribbon *ribbon = nullptr;
    std::vector<int> done;
};

TEST_F(RibbonTest, EveryCategoryFitsASmallScreen)
{
    for (const RibbonCategory &category : commands.description().categories) {
        if (!category.standsIn(false))
            continue;
        ribbon->setCategoryShown(category.id, true);
        expectPanelsFit(category.id);
    }
}

TEST_F(RibbonTest, CollapsedPanelOpensAndRunsItsCommand)
{
    window.resize(500, 600);
    expectPanelsFit(1001);
    const auto &panels = ribbon->page()->allPanels();
    RibbonPanel *last = panels.back();
    ASSERT_EQ(last->form(), RibbonPanel::Collapsed);
    QTest::mouseClick(last->stops().constFirst(), Qt::LeftButton);
    QWidget *popup = QApplication::activePopupWidget();
    ASSERT_TRUE(popup);
    QTest::mouseClick(popup->findChild<QToolButton *>("c33282"), Qt::LeftButton);
    EXPECT_THAT(done, ElementsAre(33282));
    EXPECT_FALSE(QApplication::activePopupWidget());
}

TEST_F(RibbonTest, CategoryOfAViewComesAndGoesWithIt)
{
    for (int id = 1002; id <= 1012; ++id)
        ribbon->setCategoryShown(id, false);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění"));
    ribbon->setCurrentCategory(1001);
    ribbon->setContext(33600);
    EXPECT_EQ(ribbon->currentCategory(), 33600);
    ribbon->setContext(45003);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění", "Právní vztahy"));
    ribbon->setContext(0);
    EXPECT_EQ(ribbon->currentCategory(), 1001);

    // The order is that of the description, whenever a category is shown.
    ribbon->setCategoryShown(1008, true);
    ribbon->setCategoryShown(1002, true);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění", "Údaje", "Závěr / Výstupy"));
    EXPECT_EQ(ribbon->currentCategory(), 1001);
}

TEST_F(RibbonTest, ElementsShowWhatTheirCommandsAllow)
{
    int flood = 0, chosen = 1;
    const auto refuse = [] {};
    commands.on(33631, refuse, checkedWhen([] { return false; }));
    commands.on(
        33641, [&] { flood = !flood; }, checkedWhen([&] { return flood; }));
    commands.onValue(
        33310, [&](int value) { chosen = std::min(value, 1); },
        [&](CommandState &state) {
            state.choices = {"all", "pledges", "easements"};
            state.value = chosen;
        });
    const auto click = [this](const char *name) {
        QTest::mouseClick(ribbon->findChild<QCheckBox *>(name), Qt::LeftButton, {}, {8, 12});
        QCoreApplication::processEvents();
        return ribbon->findChild<QCheckBox *>(name)->isChecked();
    };
    ribbon->setContext(33600);
    EXPECT_FALSE(click("c33631"));
    EXPECT_TRUE(click("c33641"));
    EXPECT_FALSE(click("c33641"));

    ribbon->setContext(45003);
    auto *box = ribbon->findChild<QComboBox *>("c33310");
    EXPECT_EQ(box->currentText(), "pledges");
    box->setCurrentIndex(2);
    emit box->activated(2);
    QCoreApplication::processEvents();
    EXPECT_EQ(box->currentText(), "pledges");
}

TEST_F(RibbonTest, CategoriesFollowTheValuation)
{
    showCategories(*ribbon, FrameMode::Starting);
    EXPECT_THAT(tabs(), ElementsAre("Úvod"));
    showCategories(*ribbon, FrameMode::NoValuation);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění", "ČÚZK KN"));
    showCategories(*ribbon, FrameMode::Valuation);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění", "Údaje", "Závěr / Výstupy", "ČÚZK KN"));
    showCategories(*ribbon, FrameMode::Valuation, {.developerProject = true});
    EXPECT_THAT(tabs(), IsSupersetOf({"Developerský projekt", "Analýza trhu"}));
    showCategories(*ribbon, FrameMode::Valuation, {.income = true, .solar = true, .monitoring = true});
    EXPECT_THAT(tabs(), IsSupersetOf({"Analýza nájemného", "FVE - Soláry", "Monitoring"}));
    EXPECT_FALSE(ribbon->isCategoryShown(1005));
}

TEST_F(RibbonTest, EverythingIsReachedByKeyboard)
{
    const auto press = [this](Qt::Key key) { QTest::keyClick(&window, key); };
    const auto keyTipOf = [](QWidget *shownIn, int tip) {
        QList<QLabel *> tips;
        for (QLabel *label : shownIn->findChildren<QLabel *>())
            if (label->property("look") == "keytip")
                tips += label;
        return tips.value(tip) ? tips[tip]->text() : QString();
    };
    press(Qt::Key_Alt);
    EXPECT_EQ(keyTipOf(&window, 1), "O");
    press(Qt::Key_O); // Ocenění
    EXPECT_EQ(ribbon->currentCategory(), 1001);
    press(Qt::Key_N); // Nové ocenění
    EXPECT_THAT(done, ElementsAre(33210));
    EXPECT_EQ(keyTipOf(&window, 0), "");

    QAction shortcut;
    shortcut.setShortcut(QKeySequence("Alt+-"));
    window.addAction(&shortcut);
    QTest::keyPress(&window, Qt::Key_Alt, Qt::AltModifier);
    QTest::keyClick(&window, Qt::Key_Minus, Qt::AltModifier);
    QTest::keyRelease(&window, Qt::Key_Alt);
    EXPECT_EQ(keyTipOf(&window, 0), "") << "Alt was part of a shortcut";

    ribbon->setMinimised(true);
    press(Qt::Key_F10);
    press(Qt::Key_O);
    press(Qt::Key_N);
    EXPECT_THAT(done, ElementsAre(33210, 33210));
    EXPECT_FALSE(ribbon->page()->isVisible());
    ribbon->setMinimised(false);

    window.resize(500, 600);
    QCoreApplication::processEvents();
    QApplication::setActiveWindow(&window); // this platform leaves it to the popup that was closed
    press(Qt::Key_F10);
    press(Qt::Key_O);
    press(Qt::Key_R);                                              // the collapsed panel Přehledy
    QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_P); // Přehled nemovitostí a cen
    EXPECT_EQ(done.back(), 33280);
}

TEST_F(RibbonTest, ADoubleClickOnATabBringsBackAMinimisedRibbon)
{
    ribbon->setMinimised(true);
    QTabBar *tabs = ribbon->tabBar();
    const QPoint place = tabs->tabRect(0).center();
    QTest::mouseClick(tabs, Qt::LeftButton, {}, place);
    QWidget *panels = QApplication::activePopupWidget();
    ASSERT_TRUE(panels);
    EXPECT_TRUE(ribbon->page()->isVisible());
    QTest::mouseClick(panels, Qt::LeftButton, {}, panels->mapFromGlobal(tabs->mapToGlobal(place)));
    EXPECT_FALSE(ribbon->isMinimised());
    EXPECT_TRUE(ribbon->page()->isVisible());
}
