// The tabs of the cost method: of a building, of a unit and of land, and the deduction of land.
#include "support/matchers.h"
#include "valuation/methodology.h"
#include "views/datacard/editor_fixture.h"

using testing::ElementsAre;
using user::Answer;

namespace {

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
        type(tab, "Počet NP", aboveGround);
        press(tab, "Spočítat ZP 1.NP a Ob. prostor v tabulce po podlažích");
        return tab;
    }
    static void addRows(CardTab &tab)
    {
        press(tab, "Přidat řádek");
        ASSERT_TRUE(takeOverInput());
    }
    static void measure(Grid &table, int row, const QString &height, const QString &area)
    {
        typeInCell(table, row, "Výška [m]", height);
        typeInCell(table, row, "Zastavěná plocha [m2] (výpočet)", area);
    }
    static QStringList ranges(const Grid &table)
    {
        QStringList texts;
        for (int row = 0; row < table.rowCount(); ++row)
            texts << (cellText(table, row, "Podlaží od") + ' ' + cellText(table, row, "Podlaží do") + ' '
                      + cellText(table, row, "Podl."))
                         .simplified();
        return texts;
    }
};

} // namespace

TEST_F(CostTabs, StoreysAreFilledInOnceAndTheirVolumeIsPriced)
{
    CardTab &tab = openWithTable("0");
    Grid &table = grid(tab, "Obestavěný prostor");
    addRows(tab);
    EXPECT_THAT(user.heard, ElementsAre(mentions("Prostor / Nákladová")));
    type(tab, "Počet NP", "3");
    type(tab, "Počet PP", "2");
    type(tab, "Počet podkroví", "1");
    addRows(tab);
    addRows(tab);
    EXPECT_THAT(ranges(table),
                ElementsAre("základy 1x", "1.PP 2.PP 2x", "1.NP 3.NP 3x", "1.podkroví 1x", "zastřešení 1x", ""));

    measure(table, 0, "0,5", "120");
    measure(table, 2, "3", "10*12");
    measure(table, 3, "2", "100");
    measure(table, 4, "2", "120");
    typeInCell(table, 3, "Koef.", "1,5");
    EXPECT_EQ(cellText(table, 3, "Koef."), "1.00");
    EXPECT_EQ(sumText(table, "Z.plocha [m2]"), "460.00");
    EXPECT_EQ(sumText(table, "Ob. prostor [m3]"), "1 460.00 m3"); // 60 + 1080 + 200 + 120
    type(tab, "Cena [/m3]", "6510,-");
    EXPECT_EQ(shown(tab, "Věcná hodnota celkem: před zaokrouhlením"), "9 504 600");
    EXPECT_EQ(shown(tab, "Věcná hodnota celkem: zaokrouhleno"), "9 500 000");

    type(openTab(house, TabId::Condition), "Opotřebení odhadem %", "25");
    EXPECT_EQ(shown(openTab(house, TabId::EnclosedSpace), "Věcná hodnota celkem: před zaokrouhlením"), "7 128 450");
    useCostMethod(true, true);
    EXPECT_EQ(shown(openTab(house, TabId::EnclosedSpace), "Zastavěná plocha [m2]"), "460.00");

    g_DKarty.SaveAll();
    user.willAnswer({Answer::No, Answer::Yes});
    press(tab, "Vymazat celou tabulku");
    EXPECT_EQ(table.rowCount(), 6);
    press(tab, "Vymazat celou tabulku");
    EXPECT_TRUE(houseCard().changed);
    EXPECT_EQ(houseCard().CenyRekap.VecnaHodnota, 0);
}

TEST_F(CostTabs, ResultsStayInSightWhereTheyLeaveRoomForTheForm)
{
    CardTab &tab = openTab(house, TabId::EnclosedSpace);
    const QWidget &result = *control<QLineEdit>(tab, "Věcná hodnota celkem: zaokrouhleno");
    for (const auto &[size, isInForm] :
         {std::pair(QSize(1366, 768), false), {{500, 480}, true}, {{1366, 768}, false}}) {
        frame.resize(size);
        settle();
        EXPECT_TRUE(result.isVisible());
        EXPECT_EQ(tab.form.isAncestorOf(&result), isInForm) << size.width();
    }
    // And where they stay when they are placed again.
    for (int width = 560; width < 760; width += 8)
        for (int height = 500; height < 700; height += 25) {
            frame.resize(width, height);
            settle();
            const bool isInForm = tab.form.isAncestorOf(&result);
            QResizeEvent again(tab.size(), tab.size());
            QApplication::sendEvent(&tab, &again);
            ASSERT_EQ(tab.form.isAncestorOf(&result), isInForm) << width << 'x' << height;
        }
}

TEST_F(CostTabs, RangesAreCountedAndAnInvalidOneCountsNothing)
{
    houseCard().Prostor.podkrovi_pocet = 1;
    CardTab &tab = openWithTable("2");
    Grid &table = grid(tab, "Obestavěný prostor");
    addRows(tab);
    measure(table, 1, "3", "100");
    chooseInCell(table, 1, "Podlaží do", "1.podkroví");
    EXPECT_EQ(cellText(table, 1, "Podl."), "chyba");
    EXPECT_EQ(houseCard().Prostor.obestaveny_prostor, 0);
    EXPECT_FALSE(cellOf(table, 1, "Koef.").editable);

    chooseInCell(table, 1, "Podlaží od", "1.podkroví");
    EXPECT_EQ(ranges(table)[1], "1.podkroví 1x");
    EXPECT_FALSE(cellOf(table, 1, "Podlaží do").editable);
    EXPECT_EQ(houseCard().Prostor.obestaveny_prostor, 0);
    typeInCell(table, 1, "Koef.", "0,7");
    EXPECT_EQ(cellText(table, 1, "Ob. prostor [m3]"), "210.00 m3");
}

TEST_F(CostTabs, PartsHaveTheirPricesOnlyWhileTheTableIsDivided)
{
    CardTab &tab = openWithTable("1");
    EXPECT_FALSE(isEnabled(tab, "Různé ceny pro části stavby"));
    choose(tab, "Rozdělení podlaží na části", "3");
    addRows(tab);
    Grid &table = grid(tab, "Obestavěný prostor");
    ASSERT_EQ(table.rowCount(), 9);
    measure(table, 1, "3", "100");
    measure(table, 4, "2", "50");
    type(tab, "Cena [/m3]", "6000");
    press(tab, "Různé ceny pro části stavby");
    EXPECT_EQ(shown(tab, "Část 1: cena"), "6000");
    type(tab, "Část 2: cena", "2000");
    EXPECT_EQ(shown(tab, "Cena [/m3]"), "5000");
    EXPECT_EQ(shown(tab, "Reprodukční hodnota celkem: před zaokrouhlením"), "2 000 000");
    press(tab, "Různé ceny pro části stavby");
    EXPECT_EQ(shown(tab, "Cena [/m3]"), "6000");
    press(tab, "Různé ceny pro části stavby");

    choose(tab, "Rozdělení podlaží na části", "- ne");
    EXPECT_EQ(shown(tab, "Cena [/m3]"), "6000");
    EXPECT_FALSE(control<QAbstractButton>(tab, "Různé ceny pro části stavby")->isChecked());
    EXPECT_FALSE(isShown(tab, "Část 1: cena"));
    useCostMethod(false);
    openTab(house, TabId::EnclosedSpace);
    EXPECT_FALSE(isShown(tab, "Cena [/m3]"));
    EXPECT_FALSE(isShown(tab, "Věcná hodnota celkem: zaokrouhleno"));
}

TEST_F(CostTabs, CommonConnectionsReachAllBuildingsWithoutTheirOwn)
{
    CardTab &tab = openTab(house, TabId::EnclosedSpace);
    type(tab, "Obestavěný prostor celkem [m3]", "1000");
    type(tab, "Cena [/m3]", "5000");
    const auto setCommon = [&tab](const QString &share) {
        inNextDialog([share](QWidget &dialog) {
            type(dialog, "Odhadem procento z reprodukční hodnoty stavby [%] (Společné pro všechny stavby)", share);
            press(dialog, "OK");
        });
        press(tab, "Nastavit %");
        settle();
    };
    setCommon("5");
    EXPECT_TRUE(g_Posudek.metodika->changed);
    EXPECT_EQ(shown(tab, "Reprodukční hodnota celkem: před zaokrouhlením"), "5 250 000");
    EXPECT_EQ(buildingRightCard().Nakladova.pripojky_proc, 5);
    EXPECT_EQ(windowOf(house)->currentTab(), &tab);

    buildingRightCard().Nakladova.pripojky_proc_set = true;
    setCommon("8");
    EXPECT_EQ(buildingRightCard().Nakladova.pripojky_proc, 5);
    press(tab, "jiné %");
    type(tab, "jiné %", "50");
    EXPECT_EQ(shown(tab, "Věcná hodnota celkem: před zaokrouhlením"), "5 200 000");
}

TEST_F(CostTabs, UnitTakesItsAreaFromTheTableUntilOneIsTyped)
{
    DKarta_Vymera_Item &room = flatCard().Vymery.Vymery.emplace_back();
    room.setCategory(*GetKategorie(category::Residential));
    room.vymera = 64.5;
    flatCard().Vymery.zap_plochy = false;
    flatCard().TechStav.opotrebeni = 20;
    CardTab &tab = openTab(flat, TabId::UnitCost);
    EXPECT_THAT(control<QAbstractButton>(tab, "Podlahová plocha celkem 64.50 m2")->text().toStdString(),
                testing::HasSubstr("64.50 m2"));
    EXPECT_FALSE(isEnabled(tab, "Podlahová plocha jednotky 64.50 m2 (bez sklepů, zázemí a balkónů)"))
        << "nothing tells the cellar from the rooms";
    type(tab, "Výměra [m2]", "1");
    type(tab, "Cena /m2", "50000");
    EXPECT_EQ(shown(tab, "Reprodukční hodnota jednotky: před zaokrouhlením"), "3 225 000");
    EXPECT_EQ(shown(tab, "Věcná hodnota jednotky: před zaokrouhlením"), "2 580 000");

    press(tab, "jiná výměra");
    EXPECT_EQ(shown(tab, "Výměra [m2]"), "64.5");
    type(tab, "Výměra [m2]", "70");
    documents.closeAll();
    reopen();
    EXPECT_EQ(flatCard().CenyRekap.VecnaHodnota, 2'800'000);
}

TEST_F(CostTabs, PartOfLandHasItsOwnPriceAndNeverExceedsTheParcel)
{
    fieldCard().parcelaKN.VYMERA_PARCELY = 1000;
    CardTab &tab = openTab(field, TabId::LandCost);
    type(tab, "Směrná cena /m2", "500");
    press(tab, "ohodnotit část pozemku jinou směrnou cenou");
    type(tab, "Výměra části", "200");
    type(tab, "Směrná cena části /m2", "1200");
    EXPECT_EQ(shown(tab, "Věcná hodnota celkem: před zaokrouhlením"), "640 000");
    type(tab, "Výměra části", "1500");
    EXPECT_EQ(shown(tab, "Výměra"), "0");
    EXPECT_EQ(shown(tab, "Věcná hodnota celkem: před zaokrouhlením"), "1 200 000");
    EXPECT_TRUE(isShown(tab, "Výměra se nevejde")) << "1 000 of 1 500";
    type(tab, "Výměra části", "1000");
    EXPECT_FALSE(isShown(tab, "Výměra se nevejde"));
    press(tab, "ohodnotit část pozemku jinou směrnou cenou");
    EXPECT_FALSE(isShown(tab, "Výměra části"));
    EXPECT_EQ(shown(tab, "Věcná hodnota celkem: před zaokrouhlením"), "500 000");
}

TEST_F(CostTabs, LandIsDeductedOnlyWhileThatIsSwitchedOn)
{
    houseCard().PozOdpocet.Odpocet = true;
    CardTab &tab = openTab(house, TabId::LandDeduction);
    type(tab, "Výměra", "150");
    type(tab, "cena /m2", "800");
    EXPECT_EQ(houseCard().CenyRekap.Porovnavaci_Odpocet_Pozemek, -120'000);
    press(tab, "odečíst pozemek");
    EXPECT_FALSE(isEnabled(tab, "Výměra"));
    EXPECT_EQ(houseCard().CenyRekap.Porovnavaci_Odpocet_Pozemek, 0);
    EXPECT_EQ(houseCard().PozOdpocet.odpocet_hodnota, -120'000);
}
