// The tabs of the cost method: of a building, of a unit and of land, and the deduction of land.
#include "support/matchers.h"
#include "valuation/methodology.h"
#include "views/datacard/editor_fixture.h"

using testing::ElementsAre;
using user::Answer;

namespace {

enum Control {
    Rounded = 1013,
    Exact = 1014,
    Division = 1025,
    PartPrices = 1026,
    Table = 1166,
    ByTable = 1196,
    Add = 1213,
    Clear = 1225,
    Reproduction = 1837,
    Quantity = 2024,
    Price = 2026,
    Volume = 2223
};
enum Column { Part, From, To, Height, Formula, Area, Count, Coefficient, RowVolume, Bin };

class CostTabs : public EditorFixture {
protected:
    static void useCostMethod(bool isUsed, bool byArea = false)
    {
        for (MetodikaCena *choice : {&g_Posudek.metodika->soucasna, &g_Posudek.metodika->budouci}) {
            choice->Nakladova = isUsed;
            choice->Nakladova_jednotka = byArea;
        }
        applyMethodology();
    }
    CardTab &openWithTable(const QString &aboveGround)
    {
        CardTab &tab = openTab(house, TabId::EnclosedSpace);
        type(tab, 1802, aboveGround);
        press(tab, ByTable);
        return tab;
    }
    static void addRows(CardTab &tab)
    {
        press(tab, Add);
        ASSERT_TRUE(takeOverInput());
    }
    static void measure(Grid &table, int row, const QString &height, const QString &area)
    {
        typeInCell(table, row, Height, height);
        typeInCell(table, row, Formula, area);
    }
    static QStringList ranges(const Grid &table)
    {
        QStringList texts;
        for (int row = 0; row < table.rowCount(); ++row)
            texts << (cellText(table, row, From) + ' ' + cellText(table, row, To) + ' ' + cellText(table, row, Count))
                         .simplified();
        return texts;
    }
};

} // namespace

TEST_F(CostTabs, StoreysAreFilledInOnceAndTheirVolumeIsPriced)
{
    CardTab &tab = openWithTable("0");
    Grid &table = grid(tab, Table);
    addRows(tab);
    EXPECT_THAT(user.heard, ElementsAre(mentions("Prostor / Nákladová")));
    type(tab, 1802, "3");
    type(tab, 1801, "2");
    type(tab, 2217, "1");
    addRows(tab);
    addRows(tab);
    EXPECT_THAT(ranges(table),
                ElementsAre("základy 1x", "1.PP 2.PP 2x", "1.NP 3.NP 3x", "1.podkroví 1x", "zastřešení 1x", ""));

    measure(table, 0, "0,5", "120");
    measure(table, 2, "3", "10*12");
    measure(table, 3, "2", "100");
    measure(table, 4, "2", "120");
    typeInCell(table, 3, Coefficient, "1,5");
    EXPECT_EQ(cellText(table, 3, Coefficient), "1.00");
    EXPECT_EQ(table.sums()[Area].text(), "460.00");
    EXPECT_EQ(table.sums()[RowVolume].text(), "1 460.00 m3"); // 60 + 1080 + 200 + 120
    type(tab, Price, "6510,-");
    EXPECT_EQ(shown(tab, Exact), "9 504 600");
    EXPECT_EQ(shown(tab, Rounded), "9 500 000");

    type(openTab(house, TabId::Condition), 3951, "25");
    EXPECT_EQ(shown(openTab(house, TabId::EnclosedSpace), Exact), "7 128 450");
    useCostMethod(true, true);
    EXPECT_EQ(shown(openTab(house, TabId::EnclosedSpace), Quantity), "460.00");

    g_DKarty.SaveAll();
    user.willAnswer({Answer::No, Answer::Yes});
    press(tab, Clear);
    EXPECT_EQ(table.rowCount(), 6);
    press(tab, Clear);
    EXPECT_TRUE(houseCard().changed);
    EXPECT_EQ(houseCard().CenyRekap.VecnaHodnota, 0);
}

TEST_F(CostTabs, RangesAreCountedAndAnInvalidOneCountsNothing)
{
    houseCard().Prostor.podkrovi_pocet = 1;
    CardTab &tab = openWithTable("2");
    Grid &table = grid(tab, Table);
    addRows(tab);
    measure(table, 1, "3", "100");
    chooseInCell(table, 1, To, "1.podkroví");
    EXPECT_EQ(cellText(table, 1, Count), "chyba");
    EXPECT_EQ(houseCard().Prostor.obestaveny_prostor, 0);
    EXPECT_FALSE(table.row(1)[Coefficient].editable);

    chooseInCell(table, 1, From, "1.podkroví");
    EXPECT_EQ(ranges(table)[1], "1.podkroví 1x");
    EXPECT_FALSE(table.row(1)[To].editable);
    EXPECT_EQ(houseCard().Prostor.obestaveny_prostor, 0);
    typeInCell(table, 1, Coefficient, "0,7");
    EXPECT_EQ(cellText(table, 1, RowVolume), "210.00 m3");
}

TEST_F(CostTabs, PartsHaveTheirPricesOnlyWhileTheTableIsDivided)
{
    CardTab &tab = openWithTable("1");
    EXPECT_FALSE(control<QWidget>(tab, PartPrices)->isEnabled());
    choose(tab, Division, "3");
    addRows(tab);
    Grid &table = grid(tab, Table);
    ASSERT_EQ(table.rowCount(), 9);
    measure(table, 1, "3", "100");
    measure(table, 4, "2", "50");
    type(tab, Price, "6000");
    press(tab, PartPrices);
    EXPECT_EQ(shown(tab, 2030), "6000");
    type(tab, 2031, "2000");
    EXPECT_EQ(shown(tab, Price), "5000");
    EXPECT_EQ(shown(tab, Reproduction), "2 000 000");
    press(tab, PartPrices);
    EXPECT_EQ(shown(tab, Price), "6000");
    press(tab, PartPrices);

    choose(tab, Division, "- ne");
    EXPECT_EQ(shown(tab, Price), "6000");
    EXPECT_FALSE(control<QAbstractButton>(tab, PartPrices)->isChecked());
    EXPECT_FALSE(isShown(tab, 2030));
    useCostMethod(false);
    openTab(house, TabId::EnclosedSpace);
    EXPECT_FALSE(isShown(tab, Price));
    EXPECT_FALSE(isShown(tab, Rounded));
}

TEST_F(CostTabs, CommonConnectionsReachAllBuildingsWithoutTheirOwn)
{
    CardTab &tab = openTab(house, TabId::EnclosedSpace);
    type(tab, Volume, "1000");
    type(tab, Price, "5000");
    const auto setCommon = [&tab](const QString &share) {
        inNextDialog([share](QWidget &dialog) {
            type(dialog, 1202, share);
            press(dialog, 1);
        });
        press(tab, 1259);
        settle();
    };
    setCommon("5");
    EXPECT_TRUE(g_Posudek.metodika->changed);
    EXPECT_EQ(shown(tab, Reproduction), "5 250 000");
    EXPECT_EQ(buildingRightCard().Nakladova.pripojky_proc, 5);
    EXPECT_EQ(windowOf(house)->currentTab(), &tab);

    buildingRightCard().Nakladova.pripojky_proc_set = true;
    setCommon("8");
    EXPECT_EQ(buildingRightCard().Nakladova.pripojky_proc, 5);
    press(tab, 1261);
    type(tab, 1203, "50");
    EXPECT_EQ(shown(tab, Exact), "5 200 000");
}

TEST_F(CostTabs, UnitTakesItsAreaFromTheTableUntilOneIsTyped)
{
    DKarta_Vymera_Item &room = flatCard().Vymery.Vymery.emplace_back();
    room.setKategorie(*GetKategorie(category::Residential));
    room.vymera = 64.5;
    flatCard().Vymery.zap_plochy = false;
    flatCard().TechStav.opotrebeni = 20;
    CardTab &tab = openTab(flat, TabId::UnitCost);
    EXPECT_THAT(control<QAbstractButton>(tab, 1018)->text().toStdString(), testing::HasSubstr("64.50 m2"));
    EXPECT_FALSE(control<QWidget>(tab, 1019)->isEnabled()) << "nothing tells the cellar from the rooms";
    type(tab, 1243, "1");
    type(tab, 1248, "50000");
    EXPECT_EQ(shown(tab, Reproduction), "3 225 000");
    EXPECT_EQ(shown(tab, Exact), "2 580 000");

    press(tab, 6104);
    EXPECT_EQ(shown(tab, 1243), "64.5");
    type(tab, 1243, "70");
    documents.closeAll();
    reopen();
    EXPECT_EQ(flatCard().CenyRekap.VecnaHodnota, 2'800'000);
}

TEST_F(CostTabs, PartOfLandHasItsOwnPriceAndNeverExceedsTheParcel)
{
    fieldCard().parcelaKN.VYMERA_PARCELY = 1000;
    CardTab &tab = openTab(field, TabId::LandCost);
    type(tab, 1008, "500");
    press(tab, 1002);
    type(tab, 1010, "200");
    type(tab, 1011, "1200");
    EXPECT_EQ(shown(tab, Exact), "640 000");
    type(tab, 1010, "1500");
    EXPECT_EQ(shown(tab, 1007), "0");
    EXPECT_EQ(shown(tab, Exact), "1 200 000");
    constexpr int cutArea = 1015;
    EXPECT_TRUE(isShown(tab, cutArea)) << "1 000 of 1 500";
    type(tab, 1010, "1000");
    EXPECT_FALSE(isShown(tab, cutArea));
    press(tab, 1002);
    EXPECT_FALSE(isShown(tab, 1010));
    EXPECT_EQ(shown(tab, Exact), "500 000");
}

TEST_F(CostTabs, LandIsDeductedOnlyWhileThatIsSwitchedOn)
{
    houseCard().PozOdpocet.Odpocet = true;
    CardTab &tab = openTab(house, TabId::LandDeduction);
    type(tab, 1243, "150");
    type(tab, 1057, "800");
    EXPECT_EQ(houseCard().CenyRekap.Porovnavaci_Odpocet_Pozemek, -120'000);
    press(tab, 1246);
    EXPECT_FALSE(control<QWidget>(tab, 1243)->isEnabled());
    EXPECT_EQ(houseCard().CenyRekap.Porovnavaci_Odpocet_Pozemek, 0);
    EXPECT_EQ(houseCard().PozOdpocet.odpocet_hodnota, -120'000);
}
