#include "valuation/methodology.h"
#include "views/datacard/centralincomeview.h"
#include "views/datacard/editor_fixture.h"

namespace {

class CentralIncome : public EditorFixture {
protected:
    CentralIncome()
    {
        g_Posudek.metodika->soucasna.Vynosova = 1;
        applyMethodology();
        view = std::make_unique<View_AnalyzaVynosHromadne>();
        view->show();
    }
    std::unique_ptr<View_AnalyzaVynosHromadne> view;
};

} // namespace

TEST_F(CentralIncome, CardsTakeTheRateAndKeepItWhenItIsSwitchedOff)
{
    EXPECT_FALSE(isEnabled(*view, "Kapitalizační míra [%]"));
    press(*view, "Použít stejnou kapitalizaci pro všechny nemovitosti");
    type(*view, "Kapitalizační míra [%]", "6,5");
    settle();
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 6.5);

    told = {};
    press(*view, "Použít stejnou kapitalizaci pro všechny nemovitosti");
    settle();
    EXPECT_TRUE(told.values.empty());
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 6.5);

    EXPECT_TRUE(g_Posudek.metodika->changed);
    view->OnActivateView(false);
    EXPECT_FALSE(g_Posudek.metodika->changed);
}

TEST_F(CentralIncome, BuildingsAloneTakeTheExpenses)
{
    EXPECT_FALSE(isEnabled(*view, "Předvyplnit / přidat řádek"));
    press(*view, "Zadat celkové výdaje a rozpočítat je mezi všechny stavby");
    view->OnActivateView(false);
    settle();

    inNextMenu("výčtem výdajů");
    press(*view, "Předvyplnit / přidat řádek");
    typeInCell(grid(*view, "Celkové výdaje a rozpočítané mezi všechny stavby"), 2, "Procento", "4");
    settle();
    EXPECT_TRUE(g_Posudek.metodika->changed);
    ASSERT_EQ(houseCard().Vynosova.Vydaje.size(), 5u);
    EXPECT_EQ(houseCard().Vynosova.Vydaje[2].vydaj_proc, 4);
    EXPECT_TRUE(flatCard().Vynosova.Vydaje.empty());

    EXPECT_FALSE(isShown(*view, "Společné výdaje nikdo nenese !"));
    for (const PropertyKey &building : {house, buildingRight}) {
        const auto found = g_Posudek.sheets->findProperty(building);
        g_Posudek.sheets->setValued(*found->sheet, found->property, false);
    }
    valuationSteps().subjectChanged.run(g_Posudek);
    settle();
    EXPECT_TRUE(isShown(*view, "Společné výdaje nikdo nenese !"));
}

TEST_F(CentralIncome, WhatWasTypedIntoCardsIsReplacedOnlyAfterAYes)
{
    flatCard().Vynosova.kapitalizace = 5;
    houseCard().Vynosova.Vydaje = {{QString("pojištění"), DKarta_VynosVydaje::Amount, 0, 4000}};
    g_Posudek.metodika->VynosNaklady.Vydaje = {{QString("pojištění"), DKarta_VynosVydaje::Amount, 0, 9000}};
    for (const char *box : {"Použít stejnou kapitalizaci pro všechny nemovitosti",
                            "Zadat celkové výdaje a rozpočítat je mezi všechny stavby"}) {
        press(*view, box); // and No
        settle();
        EXPECT_FALSE(control<QAbstractButton>(*view, box)->isChecked());
    }
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 5);
    EXPECT_EQ(houseCard().Vynosova.Vydaje.at(0).vydaj_castka, 4000);
    EXPECT_TRUE(user.heard.last().contains("pojištění: 4 000 Kč/rok"));

    user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    press(*view, "Použít stejnou kapitalizaci pro všechny nemovitosti");
    press(*view, "Zadat celkové výdaje a rozpočítat je mezi všechny stavby");
    settle();
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 0);
    EXPECT_NE(houseCard().Vynosova.Vydaje.at(0).vydaj_castka, 4000);
}
