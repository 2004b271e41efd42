#include "support/matchers.h"
#include "valuation/comparables.h"
#include "views/datacard/editor_fixture.h"

#include <QTabBar>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr char countable[] = "Použít započitatelné plochy RD a jednotky podle metodiky ČBA";
constexpr char sumsOfCategories[] = "Součty ploch po kategoriích, výpočet hodnoty";

class AreasTab : public EditorFixture {
protected:
    AreasTab()
    {
        houseCard().Prostor.NP_pocet = 1;
        areas().zap_plochy = false;
    }

    DKarta_Vymery &areas() const { return houseCard().Vymery; }
    CardTab &open() { return openTab(house, TabId::Areas); }
    // By a click on the tab, which leads the keyboard there.
    CardTab &click()
    {
        openTab(house);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&frame));
        QTabBar &tabs = *windowOf(house)->tabBar();
        for (int tab = 0; tab < tabs.count(); ++tab)
            if (tabs.tabText(tab).contains("Výměry"))
                QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.tabRect(tab).center());
        settle();
        return *windowOf(house)->currentTab();
    }

    static void addRow(CardTab &tab, const char *menu, const QString &choice, const QString &area)
    {
        press(tab, "Přidat řádek");
        ASSERT_TRUE(takeOverInput());
        Grid &table = grid(tab, "Výměry");
        inNextMenu(choice);
        clickCell(table, table.rowCount() - 1, menu);
        typeInCell(table, table.rowCount() - 1, "Výměra (výpočet)", area);
    }
    void addCountable(quint32 type, double area)
    {
        DKarta_Vymera_Item &row = areas().Vymery.emplace_back();
        row.setCategory(*GetKategorie(category::Residential));
        row.setCountableType(*std::ranges::find(countableTypesOfBuildings(), type, &CountableType::code));
        row.vymera = area;
    }
};

} // namespace

TEST_F(AreasTab, ValueFollowsEveryEntryAndIsSavedWhenTheTabIsLeft)
{
    CardTab &tab = open();
    addRow(tab, "Kategorie plochy", "bytové", "12,5*7");
    EXPECT_EQ(cellText(grid(tab, "Výměry"), 0, "Umístění"), "1.NP");
    EXPECT_EQ(cellText(grid(tab, "Výměry"), 0, "m2"), "87.50");
    typeInCell(grid(tab, sumsOfCategories), 0, "Jedn. cena", "51 230,-");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "4 482 625");
    type(tab, "Korekce hodnoty", "-10");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "4 034 363");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: zaokrouhleno"), "4 030 000");
    settle();
    EXPECT_EQ(told.values.back(), house.id);

    beginCell(grid(tab, "Výměry"), 0, "Místnost / prostor", "přízemí");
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
    press(ofFlat, "Přidat řádek");
    EXPECT_THAT(user.heard, ElementsAre(mentions("záložce Informace")));
    EXPECT_TRUE(flatCard().Vymery.Vymery.empty());
    EXPECT_FALSE(flatCard().changed);

    CardTab &tab = open();
    Grid &table = grid(tab, "Výměry");
    addRow(tab, "Kategorie plochy", "parkovací stání", "25");
    typeInCell(table, 0, "ks", "2");
    typeInCell(grid(tab, sumsOfCategories), 0, "Jedn. cena", "300000");
    press(tab, "Přidat řádek");
    typeInCell(table, 1, "ks", "1");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "900 000");

    inNextMenu("nebytové");
    clickCell(table, 0, "Kategorie plochy");
    EXPECT_EQ(areas().Vymery[0].ks, 0u);
    EXPECT_FALSE(openCell(table, 0, "ks"));

    clickBin(table, 1);
    EXPECT_EQ(table.rowCount(), 2);
    user.willAnswer({user::Answer::Yes});
    clickBin(table, 1);
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "");
}

TEST_F(AreasTab, BalconiesFollowTheOtherRooms)
{
    areas().zap_plochy = true;
    addCountable(CountableType::Balcony, 30);
    addCountable(2, 54);
    CardTab &tab = open();
    Grid &table = grid(tab, "Výměry");
    typeInCell(table, 1, "pod 1.3m", "4");
    EXPECT_EQ(cellText(table, 0, "Započ.pl."), "10.00");
    typeInCell(table, 1, "Výměra (výpočet)", "104");
    EXPECT_EQ(cellText(table, 0, "Započ.pl."), "15.00");

    inNextMenu("stavebně neupravené");
    clickCell(table, 1, "Započitatelný typ");
    EXPECT_EQ(areas().Vymery[1].vymera_pod13, 0);
    EXPECT_EQ(cellText(table, 0, "Započ.pl."), "");
}

TEST_F(AreasTab, WhatKeepsARowFromCountingIsRedUntilItIsMended)
{
    houseCard().Prostor.NP_pocet = 2;
    CardTab &tab = open();
    Grid &table = grid(tab, "Výměry");
    const auto isRed = [&](int row, const ColumnName &column) {
        return table.row(row)[column.in(table)].ground == look::Colour::RedMark;
    };
    addRow(tab, "Kategorie plochy", "nebytové", "20");
    press(tab, countable);
    inNextMenu("bytové");
    clickCell(table, 0, "Kategorie plochy");
    EXPECT_TRUE(isRed(0, "Započitatelný typ"));
    inNextMenu("stavebně neupravené");
    clickCell(table, 0, "Započitatelný typ");
    EXPECT_FALSE(isRed(0, "Započitatelný typ"));

    constexpr quint32 slopedCeiling = 2, stairs = 20;
    addCountable(stairs, 6);
    addCountable(slopedCeiling, 12);
    tab.refresh();
    EXPECT_TRUE(isRed(1, "Umístění"));
    chooseInCell(table, 1, "Umístění", "1.NP");
    EXPECT_FALSE(isRed(1, "Umístění"));
    EXPECT_EQ(cellText(table, 1, "Započ.pl."), "6.00");

    typeInCell(table, 2, "pod 1.3m", "21");
    EXPECT_TRUE(isRed(2, "pod 1.3m"));
    EXPECT_EQ(cellText(table, 2, "Započ.pl."), "");
    typeInCell(table, 2, "pod 1.3m", "2");
    EXPECT_FALSE(isRed(2, "pod 1.3m"));
}

TEST_F(AreasTab, CountableAreasAndCoefficientsExcludeEachOther)
{
    CardTab &tab = open();
    addRow(tab, "Kategorie plochy", "bytové", "100");
    typeInCell(grid(tab, sumsOfCategories), 0, "Jedn. cena", "1000");
    press(tab, "K1");
    typeInCell(grid(tab, "Výměry"), 0, "K1", "0,9");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "90 000");
    EXPECT_FALSE(isEnabled(tab, countable));
    press(tab, "K1");
    press(tab, countable);
    EXPECT_FALSE(isEnabled(tab, "K1"));

    houseCard().stavbaKN.ZPVYBU_KOD = 1; // industrial
    tab.refresh();
    press(tab, countable);
    EXPECT_FALSE(areas().zap_plochy);
    EXPECT_FALSE(isEnabled(tab, countable));
}

TEST_F(AreasTab, OnlyPricesThatTheAnalysisKnowsAreLocked)
{
    g_Posudek.marketEvaluation->List.push_back(
        {.kategorie_druh = category::Residential, .cena_prumer = 500, .sales = 3});
    CardTab &tab = open();
    Grid &sums = grid(tab, sumsOfCategories);
    addRow(tab, "Kategorie plochy", "bytové", "10");
    addRow(tab, "Kategorie plochy", "nebytové", "10");
    EXPECT_FALSE(openCell(sums, 0, "Jedn. cena"));
    typeInCell(sums, 1, "Jedn. cena", "100");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "6 000");

    user.willAnswer({user::Answer::Yes});
    press(tab, "Ceny z analýzy");
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("Odemknout"));
    typeInCell(sums, 0, "Jedn. cena", "700");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "8 000");
    press(tab, "Odemčené ceny"); // and No
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("nahradí:\r\nbytové: 700 Kč, podle analýzy 500 Kč"));
    EXPECT_EQ(shown(tab, "Porovnávací hodnota: před zaokrouhlením"), "8 000");
}

TEST_F(AreasTab, NamesOfCoefficientsStayWithTheirCard)
{
    CardTab &tab = open();
    inNextDialog([](QWidget &dialog) {
        type(dialog, "K1", "výhled");
        press(dialog, "Zpět");
    });
    press(tab, "Koeficienty");
    EXPECT_TRUE(isShown(tab, "K1 - výhled"));
    documents.closeAll();
    reopen();
    EXPECT_TRUE(isShown(open(), "K1 - výhled"));
}

TEST_F(AreasTab, TabLeadsThroughARowAndOutOfTheTable)
{
    areas().zap_plochy = true;
    CardTab &tab = click();
    const Grid &table = grid(tab, "Výměry");
    const auto currentColumn = [&] { return table.headings()[table.currentColumn()]; };
    const auto press = [](Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); };
    EXPECT_EQ(QApplication::focusWidget(), &table);
    press(Qt::Key_Insert);
    EXPECT_EQ(currentColumn(), "Započitatelný typ") << "what stands before it is known";
    for (const char *next : {"Místnost / prostor", "Výměra (výpočet)"}) {
        press(Qt::Key_Tab);
        EXPECT_EQ(currentColumn(), next);
    }
    QTest::keyClicks(QApplication::focusWidget(), "24\t");
    EXPECT_EQ(areas().Vymery[0].vymera, 24);
    EXPECT_EQ(QApplication::focusWidget(), control<QWidget>(tab, countable));
}

TEST_F(AreasTab, APriceThatTheAnalysisHasLostIsRedUntilSomebodyTypesOne)
{
    AreaRow &room = areas().Vymery.emplace_back();
    room.setCategory(*GetKategorie(category::Residential));
    room.vymera = 100;
    auto &analysed = g_Posudek.marketEvaluation->List;
    analysed = {{.kategorie_druh = category::Residential, .cena_prumer = 41'000, .offers = 1}};
    notices::send(Notice::CardsRecalculate);
    analysed.clear();
    notices::send(Notice::CardsRecalculate);

    Grid &sums = grid(open(), sumsOfCategories);
    const auto isRed = [&] { return cellOf(sums, 0, "Jedn. cena").ground == look::Colour::RedMark; };
    EXPECT_EQ(cellText(sums, 0, "Jedn. cena"), "41 000.00");
    EXPECT_TRUE(isRed());
    typeInCell(sums, 0, "Jedn. cena", "41000");
    EXPECT_FALSE(isRed());
    QTest::keyClick(&sums, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_TRUE(isRed());
    EXPECT_EQ(cellText(sums, 0, "Jedn. cena"), "41 000.00");
}
