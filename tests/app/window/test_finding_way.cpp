// How people get from a property to its card and back, and find each window as they left it.
#include "app/window/program_fixture.h"
#include "inspector/selection.h"
#include "support/tile_server.h"
#include "toolkit/frame/commandids.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "valuation/risks.h"
#include "views/analysis/overview/overviewgrid.h"
#include "views/analysis/overview/overviewview.h"
#include "views/datacard/cardwindow.h"
#include "views/map/mapview.h"
#include "views/valuation/legalrelations.h"
#include "views/valuation/propertiespane.h"

#include <QToolBar>

using user::Answer;

namespace {

class FindingTheWay : public ProgramFixture {
protected:
    FindingTheWay()
    {
        chooseFolders();
        writeTerritories();
        startWithNewValuation(program);
        maps.emplace();
        chooseInNextDialog("\"house_with_garden.xml\" \"burdened_house.xml\"", SAMPLES_DIR);
        user.willAnswer({Answer::Yes});
        EXPECT_TRUE(command(program, ID_POSUDEK_LV_XML));
        LV_Item &sheet = *g_Posudek.sheets->find(781118, 212);
        house = sheet.key(&sheet.Parcely.front());
        garden = sheet.key(&sheet.Parcely.back());
        burdened = g_Posudek.sheets->find(765546, 101)->key();
    }
    ~FindingTheWay() override { program.frame().closeUnasked(); }

    Documents &documents() { return program.shell().documents(); }
    LVView &list() { return *program.frame().findChild<LVView *>(); }
    View_DKarta_Tabs *cardOf(const PropertyKey &property)
    {
        const QString key = View_DKarta_Tabs::documentKey({property.territory, property.id});
        return static_cast<View_DKarta_Tabs *>(documents().find(View_DKarta_Tabs::kind, key));
    }
    void doubleClickInList(const PropertyKey &property)
    {
        Grid &grid = *list().findChild<Grid *>();
        list().SelectRow(property);
        const int row = grid.currentRow();
        list().SelectRow({});
        const QPoint place = grid.cellRect(row, 2).center();
        QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, place);
        QTest::mouseDClick(grid.viewport(), Qt::LeftButton, {},
                           place); // before the program has followed the first click
        settle();
    }
    bool works(const QWidget *view)
    {
        return view && documents().active() == view && view->isAncestorOf(QApplication::focusWidget());
    }

    Program program;
    std::optional<TileServer> maps;
    PropertyKey house, garden, burdened;
};

} // namespace

TEST_F(FindingTheWay, LeadsToTheCardAndBack)
{
    doubleClickInList(house);
    ASSERT_TRUE(documents().find(ViewMap2::kind)) << "by the first click";
    EXPECT_TRUE(works(cardOf(house)));

    // By keyboard to the list, to the next property, and to its card.
    Grid &properties = *list().findChild<Grid *>();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_F6);
    ASSERT_TRUE(properties.hasFocus());
    list().SelectRow(garden);
    QTest::keyClick(&properties, Qt::Key_Return);
    settle();
    EXPECT_TRUE(works(cardOf(garden)));

    // A click in the overview leaves it in front, a double click doesn't, and from the card it is reached again.
    ASSERT_TRUE(command(program, ID_POSUDEK_NEMOVITOSTI));
    auto *overview = static_cast<View_NemPrehled *>(documents().active());
    NemPrehled_GridCtrl &table = overview->table();
    const int row = table.rowOf(qHash(house));
    QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.cellRect(row, 6).center());
    settle();
    EXPECT_TRUE(works(overview));
    EXPECT_EQ(g_Selected.property, house);
    QTest::keyClick(&table, Qt::Key_Return);
    settle();
    EXPECT_TRUE(works(cardOf(house)));
    EXPECT_TRUE(documents().close(cardOf(house)));
    EXPECT_TRUE(works(overview));
    EXPECT_EQ(table.currentRow(), row);
}

TEST_F(FindingTheWay, HasNoCardsWhileTheSubjectIsChosen)
{
    program.frame().ribbon().setCurrentCategory(ID_TAB_OCENENI);
    ASSERT_TRUE(command(program, ID_POSUDEK_SELECT));
    doubleClickInList(house);
    EXPECT_FALSE(cardOf(house));
    EXPECT_EQ(documents().active(), documents().find(ViewMap2::kind));
    EXPECT_EQ(program.frame().ribbon().currentCategory(), ID_TAB_OCENENI) << "with the button that ends it";
    ASSERT_TRUE(command(program, ID_POSUDEK_SELECT));

    g_Posudek.metodika->DeveloperskyProjekt = true;
    doubleClickInList(house);
    EXPECT_FALSE(cardOf(house));
}

TEST_F(FindingTheWay, LeadsBackToTheCardOnceASheetIsRemoved)
{
    LV_Item &sheet = *g_Posudek.sheets->find(burdened);
    const PropertyKey removed = sheet.key(&sheet.Parcely.front());
    doubleClickInList(house);
    View_DKarta_Tabs *card = cardOf(house);
    card->showPage(int(TabId::Areas));
    doubleClickInList(removed);
    ASSERT_TRUE(cardOf(removed));

    doubleClickInList(burdened);
    EXPECT_EQ(documents().active(), documents().find(View_LV_JPV2::kind, View_LV_JPV2::documentKey(burdened)));
    LV_Item &other = *g_Posudek.sheets->find(house);
    other.Platnost = other.Platnost.addDays(1);
    for (Rizika_LVC &risk : g_Posudek.rizika->rizika_LVC)
        risk.r_text = "Bez vlivu na cenu";
    const std::size_t judged = g_Posudek.rizika->rizika_LVC.size();
    user.willAnswer({Answer::Yes, Answer::Ok});
    ASSERT_TRUE(command(program, ID_POSUDEK_DEL_LV));
    EXPECT_EQ(g_Posudek.head->ke_dni, DateDMY::from(other.Platnost.date()));
    EXPECT_EQ(g_Posudek.rizika->rizika_LVC.size(), judged) << "the sheet may be added again";
    ASSERT_EQ(documents().active(), card);
    EXPECT_EQ(card->currentPage(), int(TabId::Areas));
    EXPECT_FALSE(cardOf(removed));
    EXPECT_TRUE(documents().views(View_LV_JPV2::kind).isEmpty());
}
