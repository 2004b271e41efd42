#include "datacard/store/cardchanges.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "views/datacard/editor_fixture.h"

namespace {

enum Control { Rounded = 1014, Exact, Table = 1166, Lock = 1314 };
enum Column { Category, Area, Pieces, Price, Value, Bin };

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
        clickCell(table, row, Category);
        typeInCell(table, row, Area, area);
    }
    void toggleLock(CardTab &tab)
    {
        user.willAnswer({user::Answer::Yes});
        press(tab, Lock);
    }
};

} // namespace

TEST_F(LandComparisonTab, PartsTakeTheirAreaFromTheRemainder)
{
    CardTab &tab = open();
    Grid &table = grid(tab, Table);
    EXPECT_FALSE(table.edit(0, Area) || table.edit(1, Area) || table.edit(1, Price));
    typeInCell(table, 0, Price, "333,33");
    EXPECT_EQ(shown(tab, Exact), "333 330");
    EXPECT_EQ(shown(tab, Rounded), "333 000");

    addPart(table, 1, "parkovací stání", "300");
    typeInCell(table, 1, Pieces, "10");
    typeInCell(table, 1, Price, "150 000,-");
    addPart(table, 2, "zahrada", "900");
    EXPECT_FALSE(table.edit(2, Pieces));
    EXPECT_EQ(cellText(table, 2, Area), "700 z 900");
    EXPECT_EQ(cellText(table, 0, Area), "");
    EXPECT_EQ(fieldCard().CenyRekap.PorovnavaciHodnota, 1'500'000);

    inNextMenu("parkovací plochy");
    clickCell(table, 1, Category);
    EXPECT_EQ(land().Stani_ks, 0u);
    user.willAnswer({user::Answer::Yes});
    clickCell(table, 1, Bin);
    EXPECT_EQ(cellText(table, 2, Area), "900") << "has its room again";
    EXPECT_EQ(shown(tab, Exact), "33 333");

    typeInCell(table, 2, Area, "1200");
    EXPECT_EQ(cellText(table, 2, Area), "1 000 z 1 200");
    typeInCell(table, 2, Area, "700");
    EXPECT_EQ(cellText(table, 2, Area), "700");
}

TEST_F(LandComparisonTab, LandIsAddedToABuildingThatTheCadastreLacks)
{
    const DKartaStavba *building = ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard());
    ASSERT_TRUE(building);
    Grid &table = grid(open(), Table);
    EXPECT_EQ(cellText(table, 0, Category), "orná půda");
    typeInCell(table, 0, Price, "1200");
    EXPECT_EQ(building->CenyRekap.Porovnavaci_Pripocet_Pozemek, 1'200'000);
}

TEST_F(LandComparisonTab, OnlyPricesThatTheAnalysisHasAreLocked)
{
    g_Posudek.marketEvaluation->List = {{.kategorie_druh = land().PlochaZ.druh, .cena_prumer = 45, .offers = 2}};
    CardTab &tab = open();
    Grid &table = grid(tab, Table);
    EXPECT_FALSE(table.edit(0, Price));
    addPart(table, 1, "zahrada", "100");
    typeInCell(table, 1, Price, "500");
    EXPECT_EQ(shown(tab, Exact), "90 500");

    toggleLock(tab);
    typeInCell(table, 0, Price, "50");
    EXPECT_EQ(shown(tab, Exact), "95 000");
    toggleLock(tab);
    EXPECT_EQ(shown(tab, Exact), "90 500");
}

TEST_F(LandComparisonTab, FarmlandIsFixedUntilUnlockingUndoesItsDivision)
{
    land().Ceny_Lock = DKarta_PorovnavaciP::AgriculturalPrices;
    land().PlochaZ.ZPF = 1;
    land().PlochaZ.kategorie_txt = "orná půda I.";
    land().Plocha5 = {.druh = land().PlochaZ.druh, .ZPF = 3, .vymera = 400, .cena_m2 = 20};
    CardTab &tab = open();
    Grid &table = grid(tab, Table);
    EXPECT_EQ(control(tab, Lock), control(tab, "Zemědělské pozemky"));
    EXPECT_FALSE(table.edit(0, Price) || table.edit(5, Price) || table.edit(5, Area));
    EXPECT_FALSE(table.row(1)[Category].clickable || table.row(5)[Bin].clickable);

    toggleLock(tab);
    EXPECT_EQ(land().Ceny_Lock, DKarta_PorovnavaciP::EnteredPrices);
    EXPECT_EQ(cellText(table, 0, Category), "orná půda");
    EXPECT_EQ(cellText(table, 0, Area), "1 000");
    EXPECT_EQ(land().PlochaZ.ZPF + land().Plocha5.ZPF, 0u);
}
