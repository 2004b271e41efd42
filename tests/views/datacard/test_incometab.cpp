#include "datacard/store/cardchanges.h"
#include "support/matchers.h"
#include "valuation/comparables.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "views/datacard/editor_fixture.h"

#include <QLabel>

using testing::ElementsAre;
using Expense = DKarta_VynosVydaje;

namespace {

class IncomeTab : public EditorFixture {
protected:
    IncomeTab()
    {
        houseCard().Prostor.NP_pocet = 1;
        g_Posudek.metodika->soucasna.Vynosova_poz = true;
        applyMethodology();
    }

    CardTab &open() { return openTab(house, TabId::Income); }
    DKarta_Vynosova &income() const { return houseCard().Vynosova; }
    static VynosNaklady &central() { return g_Posudek.metodika->VynosNaklady; }

    static DKarta_VynosPronajate &lease(DKartaBase &card, double area, double rent)
    {
        DKarta_VynosPronajate &row = card.GetVynosova()->Pronajate.emplace_back();
        row.setCategory(*GetKategorie(category::Residential));
        row.umisteni_ID = groundFloor;
        row.vymera = area;
        row.najem_m2_mesic = rent;
        return row;
    }
    static void addRow(CardTab &tab, const QString &table, const QString &kategorie)
    {
        press(tab, "Přidat řádek - " + table.section(' ', 0, 0).toLower());
        ASSERT_TRUE(takeOverInput());
        inNextMenu(kategorie);
        clickCell(grid(tab, table), grid(tab, table).rowCount() - 1, "Kategorie plochy");
    }
};

} // namespace

TEST_F(IncomeTab, ValueFollowsEveryEntryAndIsSaved)
{
    CardTab &tab = open();
    addRow(tab, "Pronajaté plochy", "bytové");
    typeInCell(grid(tab, "Pronajaté plochy"), 0, "Výměra", "12,5*4");
    typeInCell(grid(tab, "Pronajaté plochy"), 0, "/m2/měsíc", "200,-");
    addRow(tab, "Nepronajaté plochy", "nebytové");
    typeInCell(grid(tab, "Nepronajaté plochy"), 0, "Výměra", "20");
    typeInCell(grid(tab, "Obvyklé ceny pro nepronajaté plochy"), 0, "Kč/m2/měsíc", "150");
    press(tab, "K1");
    typeInCell(grid(tab, "Nepronajaté plochy"), 0, "K1", "0,9");
    EXPECT_EQ(cellText(grid(tab, "Nepronajaté plochy"), 0, "Kč/rok"), "32 400");
    type(tab, "Ztráty z neobsazenosti v %", "5");
    EXPECT_EQ(shown(tab, "Hrubý příjem z nájmu"), "144 780");
    EXPECT_EQ(cellText(grid(tab, "Sumarizace zdrojů výnosu (po kategoriích)"), 0, "na výnosu %"), "79 %");

    inNextMenu("výčtem");
    press(tab, "Předvyplnit / přidat řádek");
    typeInCell(grid(tab, "Výdaje"), 0, "Kč/rok", "2500,-");
    typeInCell(grid(tab, "Výdaje"), 3, "Procento", "5");
    EXPECT_FALSE(openCell(grid(tab, "Výdaje"), 3, "Kč/rok"));
    EXPECT_EQ(shown(tab, "Celkové výdaje"), "10 100");
    type(tab, "Kapitalizační míra [%]", "5,5");
    EXPECT_EQ(shown(tab, "Výnosová hodnota: před zaokrouhlením"), "2 448 727");
    EXPECT_EQ(shown(tab, "Výnosová hodnota: zaokrouhleno"), "2 450 000");

    beginCell(grid(tab, "Pronajaté plochy"), 0, "Nájemce", "Novák");
    windowOf(house)->showPage(int(TabId::Information));
    documents.closeAll();
    reopen();
    EXPECT_EQ(houseCard().CenyRekap.VynosovaHodnota, 2'448'727);
    EXPECT_EQ(houseCard().CenyRekap.Vydaje_Udrzba, 7600);
    EXPECT_EQ(*income().Pronajate.at(0).najemce, "Novák");
}

TEST_F(IncomeTab, LeaseFollowsTheRentTypedLastAndItsTerms)
{
    g_Posudek.head->ke_dni = {1, 6, 2024};
    g_Posudek.metodika->KursEUR = 25;
    lease(houseCard(), 50, 200);
    Grid &table = grid(open(), "Pronajaté plochy");
    typeInCell(table, 0, "/měsíc", "10001");
    EXPECT_EQ(cellText(table, 0, "/m2/měsíc"), "200.02");
    typeInCell(table, 0, "Výměra", "100");
    EXPECT_EQ(cellText(table, 0, "Kč/rok"), "120 012");
    const auto labels = table.window()->findChildren<QLabel *>();
    EXPECT_TRUE(std::ranges::any_of(
        labels, [](const QLabel *label) { return label->text().endsWith("10 001 Kč/měsíc,  120 012 Kč/rok"); }));
    typeInCell(table, 0, "/m2/měsíc", "4");
    chooseInCell(table, 0, "měna", "EUR");
    EXPECT_EQ(cellText(table, 0, "Kč/rok"), "120 000");
    EXPECT_EQ(*income().Pronajate[0].mena, "EUR");

    chooseInCell(table, 0, "Zdroj", "ČSÚ");
    EXPECT_EQ(cellOf(table, 0, "Index").ground, look::Colour::RedMark);
    typeInCell(table, 0, "Od", "01012021");
    EXPECT_EQ(cellText(table, 0, "Index"), "1.3543");
    EXPECT_NE(cellOf(table, 0, "Index").ground, look::Colour::RedMark);
    houseCard().ke_dni.year = 2099; // the table of rates ends long before
    typeInCell(table, 0, "Kč/m2/měsíc", "75");
    EXPECT_EQ(cellOf(table, 0, "Index").ground, look::Colour::RedMark);
    EXPECT_EQ(cellText(table, 0, "Kč/rok"), "90 000");

    EXPECT_FALSE(openCell(table, 0, "ks"));
    inNextMenu("parkovací stání");
    clickCell(table, 0, "Kategorie plochy");
    typeInCell(table, 0, "ks", "3");
    EXPECT_EQ(cellText(table, 0, "Kč/rok"), "2 700");
    inNextMenu("bytové");
    clickCell(table, 0, "Kategorie plochy");
    EXPECT_EQ(income().Pronajate[0].ks, 0u);
}

TEST_F(IncomeTab, TenantIsTakenFromAnotherCard)
{
    static_cast<DKarta_VynosNajemce &>(lease(flatCard(), 60, 10)) = {.najemce = "Alfa s.r.o.",
                                                                     .smlouva_od = {1, 2, 2020},
                                                                     .uprava_najmu = {1, 1, 2023},
                                                                     .mena_kod = DKarta_VynosNajemce::EUR,
                                                                     .indexace = DKarta_VynosNajemce::ByEurostat,
                                                                     .mena = "EUR"};
    EXPECT_EQ(cellText(grid(openTab(flat, TabId::Income), "Pronajaté plochy"), 0, "/měsíc"), "600");
    lease(houseCard(), 50, 200);
    Grid &table = grid(open(), "Pronajaté plochy");
    inNextMenu("Alfa s.r.o.  1.2.2020 -  (úpr. 1.1.2023) EUR (Eurostat)");
    clickCell(table, 0, "Nájemce / smlouva");
    EXPECT_EQ(cellText(table, 0, "Od"), "01.02.2020");
    EXPECT_EQ(cellText(table, 0, "měna"), "EUR");
    EXPECT_EQ(cellText(table, 0, "Výměra"), "50.0");
}

TEST_F(IncomeTab, RowsAreFilledClearedSortedAndNeedStoreys)
{
    static_cast<AreaRow &>(houseCard().Vymery.Vymery.emplace_back()) = lease(houseCard(), 120, 200);
    income().Pronajate[0].vymera = 50;
    lease(houseCard(), 10, 50).umisteni_ID = storeyCode(StoreyKind::Underground, 1);
    houseCard().Prostor.NP_pocet = 0;
    CardTab &tab = open();
    press(tab, "Přidat řádek - pronajaté");
    inNextMenu("a podlaží");
    press(tab, "Doplnit plochy podle výměr");
    EXPECT_EQ(cellText(grid(tab, "Nepronajaté plochy"), 0, "Výměra"), "70.0");
    EXPECT_EQ(grid(tab, "Obvyklé ceny pro nepronajaté plochy").rowCount(), 1);
    EXPECT_TRUE(grid(tab, "Obvyklé ceny pro nepronajaté plochy").isAncestorOf(frame.focusWidget()))
        << "where the rent is missing";
    typeInCell(grid(tab, "Obvyklé ceny pro nepronajaté plochy"), 0, "Kč/m2/měsíc", "150");
    press(tab, "Doplnit plochy podle výměr");
    EXPECT_THAT(
        user.heard,
        ElementsAre(
            mentions("Nastavte počty podlaží."),
            "Pronajaté plochy se nepodařilo odečíst (počet řádků: 1).\r\nČleněním neodpovídají dispozici při vybrané "
            "sumarizaci.",
            "Doplnění ploch lze použít pouze pokud je tabulka prázdná."));

    press(tab, "Zdroje výnosu - pronajaté plochy: Seřadit tabulku");
    EXPECT_EQ(cellText(grid(tab, "Pronajaté plochy"), 0, "Umístění"), "1.PP");
    g_DKarty.Save(houseCard());
    user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    press(tab, "Vymazat celou tabulku");
    EXPECT_TRUE(houseCard().changed);
    EXPECT_EQ(grid(tab, "Obvyklé ceny pro nepronajaté plochy").rowCount(), 0);
    clickBin(grid(tab, "Pronajaté plochy"), 0);
    EXPECT_EQ(shown(tab, "Hrubý příjem z nájmu"), "120 000");
    inNextMenu("podle kategorie");
    press(tab, "Doplnit plochy podle výměr");
    EXPECT_EQ(cellText(grid(tab, "Obvyklé ceny pro nepronajaté plochy"), 0, "Kč/m2/měsíc"), "150.00");
}

TEST_F(IncomeTab, ParcelOffersItsOwnCategoryAndFollowsTheRentAnalysis)
{
    g_Posudek.rentEvaluation->List = {{.kategorie_druh = 2, .cena_prumer = 0.5, .offers = 2}};
    CardTab &tab = openTab(field, TabId::Income);
    addRow(tab, "Nepronajaté plochy", "orná půda");
    addRow(tab, "Nepronajaté plochy", "venkovní skladování");
    typeInCell(grid(tab, "Nepronajaté plochy"), 0, "Výměra", "1000");
    EXPECT_EQ(shown(tab, "Hrubý příjem z nájmu"), "6 000");
    EXPECT_FALSE(openCell(grid(tab, "Obvyklé ceny pro nepronajaté plochy"), 0, "Kč/m2/měsíc"));
    typeInCell(grid(tab, "Obvyklé ceny pro nepronajaté plochy"), 1, "Kč/m2/měsíc", "12");

    user.willAnswer({user::Answer::Yes});
    press(tab, "Ceny z analýzy");
    typeInCell(grid(tab, "Obvyklé ceny pro nepronajaté plochy"), 0, "Kč/m2/měsíc", "1");
    EXPECT_EQ(shown(tab, "Hrubý příjem z nájmu"), "12 000");

    constexpr int unleasedArea = 3;
    const auto total = [&tab] { return grid(tab, "Sumarizace zdrojů výnosu (po kategoriích)").sums()[unleasedArea]; };
    EXPECT_NE(total().ground, look::Colour::RedMark);
    typeInCell(grid(tab, "Nepronajaté plochy"), 0, "Výměra", "11799"); // the parcel has 11 798 m²
    EXPECT_EQ(total().ground, look::Colour::RedMark);
}

TEST_F(IncomeTab, SensitivityChoosesTheRateUnlessItIsCentral)
{
    lease(houseCard(), 50, 200);
    income().kapitalizace = 0.75;
    CardTab &tab = open();
    Grid &table = grid(tab, "Analýza citlivosti hodnoty nemovitosti na kapitalizační míru");
    const auto click = [&](int row) {
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.cellRect(row, 0).center());
    };
    click(0);
    EXPECT_EQ(shown(tab, "Kapitalizační míra [%]"), "0.75");
    click(6);
    click(6);
    QTest::keyClick(&table, Qt::Key_Up);
    EXPECT_EQ(shown(tab, "Kapitalizační míra [%]"), "2");
    EXPECT_EQ(shown(tab, "Výnosová hodnota: před zaokrouhlením"), "6 000 000");
    EXPECT_FALSE(isShown(tab, "Hromadné zadání kapitalizace"));

    windowOf(house)->showPage(int(TabId::Information));
    central() = {.kapitalizace_hromadne = true, .kapitalizace = 6};
    open();
    click(0);
    EXPECT_EQ(shown(tab, "Výnosová hodnota: před zaokrouhlením"), "2 000 000");
    EXPECT_TRUE(isShown(tab, "Hromadné zadání kapitalizace"));
    EXPECT_FALSE(isEnabled(tab, "Kapitalizační míra [%]"));
}

TEST_F(IncomeTab, CentralExpensesAreDividedAnewOnceForEachChangeOfWeight)
{
    int recalculations = 0;
    QObject listener;
    notices::receive(Notice::CardsRecalculate, &listener, [&] { ++recalculations; });
    lease(houseCard(), 100, 200);
    lease(buildingRightCard(), 100, 200);
    central() = {.vydaje_hromadne = true, .Vydaje = {{"správa", Expense::Amount, 0, 40'000}}};
    CardTab &other = openTab(buildingRight, TabId::Income);
    CardTab &tab = open();
    EXPECT_EQ(shown(other, "Celkové výdaje"), "20 000");

    recalculations = 0;
    typeInCell(grid(tab, "Pronajaté plochy"), 0, "Výměra", "300");
    EXPECT_EQ(shown(tab, "Celkové výdaje"), "30 000");
    type(tab, "Kapitalizační míra [%]", "6");
    settle();
    EXPECT_EQ(windowOf(house)->currentTab(), &tab);
    EXPECT_EQ(shown(openTab(buildingRight, TabId::Income), "Celkové výdaje"), "10 000");
    EXPECT_EQ(recalculations, 1);

    EXPECT_FALSE(isEnabled(other, "Předvyplnit / přidat řádek"));
    for (const char *column : {"Výdaje", "Typ zadání", "Procento", "Kč/rok"})
        EXPECT_FALSE(openCell(grid(other, "Výdaje"), 0, column)) << column;

    CardTab &information = openTab(house);
    for (const double part : {40'000, 10'000}) {
        press(information, "Necenotvorná nemovitost (popíše se ale neoceňuje)");
        settle();
        EXPECT_EQ(buildingRightCard().CenyRekap.Vydaje_Sprava, part);
    }
    EXPECT_EQ(houseCard().CenyRekap.Vydaje_Sprava, 30'000);
    user.willAnswer({user::Answer::Yes});
    inNextMenu("VYMAZAT");
    press(information, "Současný stav");
    settle();
    EXPECT_EQ(buildingRightCard().CenyRekap.Vydaje_Sprava, 40'000);
}

TEST_F(IncomeTab, RentForTheWholeNeedsNoArea)
{
    lease(houseCard(), 0, 0);
    Grid &table = grid(open(), "Pronajaté plochy");
    EXPECT_EQ(cellOf(table, 0, "Výměra").ground, look::Colour::RedMark);
    typeInCell(table, 0, "/měsíc", "9000");
    EXPECT_EQ(cellText(table, 0, "Kč/rok"), "108 000");
    EXPECT_NE(cellOf(table, 0, "Výměra").ground, look::Colour::RedMark);
    typeInCell(table, 0, "Kč/m2/měsíc", "100"); // for a square metre
    EXPECT_EQ(cellOf(table, 0, "Výměra").ground, look::Colour::RedMark);
}

TEST_F(IncomeTab, AnExpenseWithoutItsReproductionValueIsRed)
{
    income().Vydaje = {{"opravy", Expense::PerCentOfReproduction, 1.5}};
    houseCard().Prostor.obestaveny_prostor_r = 300;
    houseCard().Prostor.Recalculate();
    const Grid &table = grid(open(), "Výdaje");
    EXPECT_EQ(cellOf(table, 0, "Kč/rok").ground, look::Colour::RedMark);
    houseCard().Nakladova.cena_m3 = 6000;
    open();
    EXPECT_EQ(cellText(table, 0, "Kč/rok"), "27 000");
    EXPECT_NE(cellOf(table, 0, "Kč/rok").ground, look::Colour::RedMark);
}

TEST_F(IncomeTab, FutureBuildingKeepsItsOwnExpenses)
{
    g_Posudek.metodika->CenaSB = true;
    income().Vydaje = {{"správa", Expense::Amount, 0, 5000}};
    ASSERT_TRUE(CreateFutureCard(g_DKarty, g_Posudek, houseCard(), CardKind::Building));
    central() = {.vydaje_hromadne = true, .Vydaje = {{"správa", Expense::Amount, 0, 40'000}}};
    CardTab &tab = openTab(house, TabId::Income, true);
    typeInCell(grid(tab, "Výdaje"), 0, "Kč/rok", "7000");
    EXPECT_EQ(shown(tab, "Celkové výdaje"), "7 000");
    user.willAnswer({user::Answer::Yes});
    clickBin(grid(tab, "Výdaje"), 0);
    EXPECT_EQ(shown(tab, "Celkové výdaje"), "");
}
