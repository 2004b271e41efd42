#include "datacard/store/cardchanges.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "views/datacard/editor_fixture.h"

namespace {

class LandComparisonTab : public EditorFixture {
protected:
    LandComparisonTab()
    {
        g_Posudek.metodika->soucasna.Porovnavaci_poz = true;
        fieldCard().parcelaKN.VYMERA_PARCELY = 1000;
        applyMethodology();
    }

    DKarta_PorovnavaciP &land() const { return fieldCard().PorovnavaciP; }
    CardTab &open() { return openTab(field, TabId::LandComparison); }

    static void addPart(Grid &table, int row, const QString &kategorie, const QString &area)
    {
        inNextMenu(kategorie);
        clickCell(table, row, "Kategorie");
        typeInCell(table, row, "Výměra m2", area);
    }
    void toggleLock(CardTab &tab)
    {
        user.willAnswer({user::Answer::Yes});
        press(tab, "Uzamčení jednotkových cen podle analýzy");
    }
};

} // namespace

TEST_F(LandComparisonTab, PartsTakeTheirAreaFromTheRemainder)
{
    CardTab &tab = open();
    Grid &table = grid(tab, "Porovnávací hodnota pozemku");
    EXPECT_FALSE(openCell(table, 0, "Výměra m2") || openCell(table, 1, "Výměra m2")
                 || openCell(table, 1, "Jednotková cena"));
    typeInCell(table, 0, "Jednotková cena", "333,33");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota celkem: před zaokrouhlením"), "333 330");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota celkem: zaokrouhleno"), "333 000");

    addPart(table, 1, "parkovací stání", "300");
    typeInCell(table, 1, "Počet ks", "10");
    typeInCell(table, 1, "Jednotková cena", "150 000,-");
    addPart(table, 2, "zahrada", "900");
    EXPECT_FALSE(openCell(table, 2, "Počet ks"));
    EXPECT_EQ(cellText(table, 2, "Výměra m2"), "700 z 900");
    EXPECT_EQ(cellText(table, 0, "Výměra m2"), "");
    EXPECT_EQ(fieldCard().CenyRekap.PorovnavaciHodnota, 1'500'000);

    inNextMenu("parkovací plochy");
    clickCell(table, 1, "Kategorie");
    EXPECT_EQ(land().Stani_ks, 0u);
    user.willAnswer({user::Answer::Yes});
    clickBin(table, 1);
    EXPECT_EQ(cellText(table, 2, "Výměra m2"), "900") << "has its room again";
    EXPECT_EQ(shown(tab, "Porovnávací hodnota celkem: před zaokrouhlením"), "33 333");

    typeInCell(table, 2, "Výměra m2", "1200");
    EXPECT_EQ(cellText(table, 2, "Výměra m2"), "1 000 z 1 200");
    typeInCell(table, 2, "Výměra m2", "700");
    EXPECT_EQ(cellText(table, 2, "Výměra m2"), "700");
}

TEST_F(LandComparisonTab, LandIsAddedToABuildingThatTheCadastreLacks)
{
    const DKartaStavba *building = ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard());
    ASSERT_TRUE(building);
    Grid &table = grid(open(), "Porovnávací hodnota pozemku");
    EXPECT_EQ(cellText(table, 0, "Kategorie"), "orná půda");
    typeInCell(table, 0, "Jednotková cena", "1200");
    EXPECT_EQ(building->CenyRekap.Porovnavaci_Pripocet_Pozemek, 1'200'000);
}

TEST_F(LandComparisonTab, OnlyPricesThatTheAnalysisHasAreLocked)
{
    g_Posudek.marketEvaluation->List = {{.kategorie_druh = land().PlochaZ.druh, .cena_prumer = 45, .offers = 2}};
    CardTab &tab = open();
    Grid &table = grid(tab, "Porovnávací hodnota pozemku");
    EXPECT_FALSE(openCell(table, 0, "Jednotková cena"));
    addPart(table, 1, "zahrada", "100");
    typeInCell(table, 1, "Jednotková cena", "500");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota celkem: před zaokrouhlením"), "90 500");

    toggleLock(tab);
    typeInCell(table, 0, "Jednotková cena", "50");
    EXPECT_EQ(shown(tab, "Porovnávací hodnota celkem: před zaokrouhlením"), "95 000");
    toggleLock(tab);
    EXPECT_EQ(shown(tab, "Porovnávací hodnota celkem: před zaokrouhlením"), "90 500");
}

TEST_F(LandComparisonTab, FarmlandIsFixedUntilUnlockingUndoesItsDivision)
{
    land().Ceny_Lock = DKarta_PorovnavaciP::AgriculturalPrices;
    land().PlochaZ.ZPF = 1;
    land().PlochaZ.kategorie_txt = "orná půda I.";
    land().Plocha5 = {.druh = land().PlochaZ.druh, .ZPF = 3, .vymera = 400, .cena_m2 = 20};
    CardTab &tab = open();
    Grid &table = grid(tab, "Porovnávací hodnota pozemku");
    EXPECT_EQ(control(tab, "Uzamčení jednotkových cen podle analýzy"), control(tab, "Zemědělské pozemky"));
    EXPECT_FALSE(openCell(table, 0, "Jednotková cena") || openCell(table, 5, "Jednotková cena")
                 || openCell(table, 5, "Výměra m2"));
    EXPECT_FALSE(cellOf(table, 1, "Kategorie").clickable || table.row(5).cells().back().clickable);

    toggleLock(tab);
    EXPECT_EQ(land().Ceny_Lock, DKarta_PorovnavaciP::EnteredPrices);
    EXPECT_EQ(cellText(table, 0, "Kategorie"), "orná půda");
    EXPECT_EQ(cellText(table, 0, "Výměra m2"), "1 000");
    EXPECT_EQ(land().PlochaZ.ZPF + land().Plocha5.ZPF, 0u);
}
