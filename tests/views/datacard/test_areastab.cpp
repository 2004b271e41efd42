#include "views/datacard/editor_fixture.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

enum Control { Countable = 1002, Table = 1166, Sums = 1167, K1 = 1204, Add = 1213, Rounded = 1224, Exact = 1225 };
enum Column { Storey, Category, Type, Room, Formula, Area, LowPart, Pieces, Coefficient, CountableArea = 13, Bin };
constexpr int priceColumn = 4;

class AreasTab : public EditorFixture {
protected:
    AreasTab()
    {
        houseCard().Prostor.NP_pocet = 1;
        areas().zap_plochy = false;
    }

    DKarta_Vymery &areas() const { return houseCard().Vymery; }
    CardTab &open() { return openTab(house, TabId::Areas); }

    static void addRow(CardTab &tab, Column menu, const QString &choice, const QString &area)
    {
        press(tab, Add);
        ASSERT_TRUE(takeOverInput());
        Grid &table = grid(tab, Table);
        inNextMenu(choice);
        clickCell(table, table.rowCount() - 1, menu);
        typeInCell(table, table.rowCount() - 1, Formula, area);
    }
    void addCountable(quint32 type, double area)
    {
        DKarta_Vymera_Item &row = areas().Vymery.emplace_back();
        row.setKategorie(*GetKategorie(category::Residential));
        row.setCountableType(*std::ranges::find(countableTypesStavba(), type, &CountableType::code));
        row.vymera = area;
    }
};

} // namespace

TEST_F(AreasTab, ValueFollowsEveryEntryAndIsSavedWhenTheTabIsLeft)
{
    CardTab &tab = open();
    addRow(tab, Category, "bytové", "12,5*7");
    EXPECT_EQ(cellText(grid(tab, Table), 0, Storey), "1.NP");
    EXPECT_EQ(cellText(grid(tab, Table), 0, Area), "87.50");
    typeInCell(grid(tab, Sums), 0, priceColumn, "51 230,-");
    EXPECT_EQ(shown(tab, Exact), "4 482 625");
    type(tab, 1226, "-10");
    EXPECT_EQ(shown(tab, Exact), "4 034 363");
    EXPECT_EQ(shown(tab, Rounded), "4 030 000");
    settle();
    EXPECT_EQ(told[Notice::ValuesChanged].back().number, qint64(house.id));

    beginCell(grid(tab, Table), 0, Room, "přízemí");
    windowOf(house)->showPage(int(TabId::Information));
    EXPECT_FALSE(houseCard().changed);
    documents.closeAll();
    reopen();
    EXPECT_EQ(houseCard().CenyRekap.Cena, 4'034'363);
    EXPECT_EQ(*areas().Vymery.at(0).nazev, "přízemí");
}

TEST_F(AreasTab, NewRowsNeedStoreysAndKeepTheUnitOfTheLastOne)
{
    CardTab &ofFlat = openTab(flat, TabId::Areas);
    press(ofFlat, Add);
    EXPECT_THAT(user.heard, ElementsAre("Nastavte počty podlaží."));
    EXPECT_TRUE(flatCard().Vymery.Vymery.empty());
    EXPECT_FALSE(flatCard().changed);

    CardTab &tab = open();
    Grid &table = grid(tab, Table);
    addRow(tab, Category, "parkovací stání", "25");
    typeInCell(table, 0, Pieces, "2");
    typeInCell(grid(tab, Sums), 0, priceColumn, "300000");
    press(tab, Add);
    typeInCell(table, 1, Pieces, "1");
    EXPECT_EQ(shown(tab, Exact), "900 000");

    inNextMenu("nebytové");
    clickCell(table, 0, Category);
    EXPECT_EQ(areas().Vymery[0].ks, 0u);
    EXPECT_FALSE(table.edit(0, Pieces));

    clickCell(table, 1, Bin);
    EXPECT_EQ(table.rowCount(), 2);
    user.willAnswer({user::Answer::Yes});
    clickCell(table, 1, Bin);
    EXPECT_EQ(shown(tab, Exact), "");
}

TEST_F(AreasTab, BalconiesFollowTheOtherRooms)
{
    areas().zap_plochy = true;
    addCountable(CountableType::Balcony, 30);
    addCountable(2, 54);
    CardTab &tab = open();
    Grid &table = grid(tab, Table);
    typeInCell(table, 1, LowPart, "4");
    EXPECT_EQ(cellText(table, 0, CountableArea), "10.00");
    typeInCell(table, 1, Formula, "104");
    EXPECT_EQ(cellText(table, 0, CountableArea), "15.00");

    inNextMenu("stavebně neupravené");
    clickCell(table, 1, Type);
    EXPECT_EQ(areas().Vymery[1].vymera_pod13, 0);
    EXPECT_EQ(cellText(table, 0, CountableArea), "");
}

TEST_F(AreasTab, CountableAreasAndCoefficientsExcludeEachOther)
{
    CardTab &tab = open();
    const auto isEnabled = [&tab](int id) { return control<QWidget>(tab, id)->isEnabled(); };
    addRow(tab, Category, "bytové", "100");
    typeInCell(grid(tab, Sums), 0, priceColumn, "1000");
    press(tab, K1);
    typeInCell(grid(tab, Table), 0, Coefficient, "0,9");
    EXPECT_EQ(shown(tab, Exact), "90 000");
    EXPECT_FALSE(isEnabled(Countable));
    press(tab, K1);
    press(tab, Countable);
    EXPECT_FALSE(isEnabled(K1));

    houseCard().stavbaKN.ZPVYBU_KOD = 1; // industrial
    tab.refresh();
    press(tab, Countable);
    EXPECT_FALSE(areas().zap_plochy);
    EXPECT_FALSE(isEnabled(Countable));
}

TEST_F(AreasTab, OnlyPricesThatTheAnalysisKnowsAreLocked)
{
    g_Posudek.marketEvaluation.List.push_back(
        {.kategorie_druh = category::Residential, .cena_prumer = 500, .sales = 3});
    CardTab &tab = open();
    Grid &sums = grid(tab, Sums);
    addRow(tab, Category, "bytové", "10");
    addRow(tab, Category, "nebytové", "10");
    EXPECT_FALSE(sums.edit(0, priceColumn));
    typeInCell(sums, 1, priceColumn, "100");
    EXPECT_EQ(shown(tab, Exact), "6 000");

    user.willAnswer({user::Answer::Yes});
    press(tab, 1314);
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("Odemknout"));
    typeInCell(sums, 0, priceColumn, "700");
    EXPECT_EQ(shown(tab, Exact), "8 000");
}

TEST_F(AreasTab, NamesOfCoefficientsStayWithTheirCard)
{
    CardTab &tab = open();
    inNextDialog([](QWidget &dialog) {
        type(dialog, 1202, "výhled");
        press(dialog, 2);
    });
    press(tab, 1272);
    EXPECT_EQ(control<QAbstractButton>(tab, K1)->text(), "K1 - výhled");
    documents.closeAll();
    reopen();
    EXPECT_EQ(control<QAbstractButton>(open(), K1)->text(), "K1 - výhled");
}

TEST_F(AreasTab, TabLeadsThroughTheMenusOfARowAndOutOfTheTable)
{
    areas().zap_plochy = true;
    CardTab &tab = open();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&frame));
    press(tab, Add);
    const Grid &table = grid(tab, Table);
    for (const Column next : {Category, Type, Room, Formula}) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        EXPECT_EQ(table.currentColumn(), next);
    }
    QTest::keyClicks(QApplication::focusWidget(), "24\t");
    EXPECT_EQ(areas().Vymery[0].vymera, 24);
    EXPECT_EQ(QApplication::focusWidget(), control<QWidget>(tab, Countable));
}
