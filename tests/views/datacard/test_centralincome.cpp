#include "valuation/methodology.h"
#include "views/datacard/centralincomeview.h"
#include "views/datacard/editor_fixture.h"

namespace {

enum Control { HasRate = 1002, Rate = 1375, HasExpenses = 1204, Expenses = 1222, Prefill = 1213, Unborne = 1302 };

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
    EXPECT_FALSE(control<QWidget>(*view, Rate)->isEnabled());
    press(*view, HasRate);
    type(*view, Rate, "6,5");
    settle();
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 6.5);

    told = {};
    press(*view, HasRate);
    settle();
    EXPECT_TRUE(told.values.empty());
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 6.5);

    EXPECT_TRUE(g_Posudek.metodika->changed);
    view->OnActivateView(false);
    EXPECT_FALSE(g_Posudek.metodika->changed);
}

TEST_F(CentralIncome, BuildingsAloneTakeTheExpenses)
{
    EXPECT_FALSE(control<QWidget>(*view, Prefill)->isEnabled());
    press(*view, HasExpenses);
    view->OnActivateView(false);
    settle();

    inNextMenu("výčtem výdajů");
    press(*view, Prefill);
    typeInCell(grid(*view, Expenses), 2, 2, "4");
    settle();
    EXPECT_TRUE(g_Posudek.metodika->changed);
    ASSERT_EQ(houseCard().Vynosova.Vydaje.size(), 5u);
    EXPECT_EQ(houseCard().Vynosova.Vydaje[2].vydaj_proc, 4);
    EXPECT_TRUE(flatCard().Vynosova.Vydaje.empty());

    EXPECT_FALSE(isShown(*view, Unborne));
    for (const PropertyKey &building : {house, buildingRight}) {
        const auto found = g_Posudek.sheets->findProperty(building);
        g_Posudek.sheets->setValued(*found->sheet, found->property, false);
    }
    valuationSteps().subjectChanged.run(g_Posudek);
    settle();
    EXPECT_TRUE(isShown(*view, Unborne));
}

TEST_F(CentralIncome, WhatWasTypedIntoCardsIsReplacedOnlyAfterAYes)
{
    flatCard().Vynosova.kapitalizace = 5;
    houseCard().Vynosova.Vydaje = {{QString("pojištění"), DKarta_VynosVydaje::Amount, 0, 4000}};
    for (const int box : {HasRate, HasExpenses}) {
        press(*view, box); // and No
        settle();
        EXPECT_FALSE(control<QAbstractButton>(*view, box)->isChecked());
    }
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 5);
    EXPECT_EQ(houseCard().Vynosova.Vydaje.size(), 1u);

    user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    press(*view, HasRate);
    press(*view, HasExpenses);
    settle();
    EXPECT_EQ(flatCard().Vynosova.kapitalizace, 0);
    EXPECT_TRUE(houseCard().Vynosova.Vydaje.empty());
}
