#include "support/test_frame.h"
#include "toolkit/frame/commandids.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/ribboncategories.h"

#include <gmock/gmock.h>

#include <QTabBar>

using testing::ElementsAre;
using testing::IsSupersetOf;

struct RibbonCategories : testing::Test, TestFrame {};

TEST_F(RibbonCategories, FollowTheValuation)
{
    linkRibbonCategories(shell);
    Ribbon &ribbon = frame.ribbon();
    const auto tabs = [bar = ribbon.tabBar()] {
        QStringList texts;
        for (int tab = 0; tab < bar->count(); ++tab)
            texts += bar->tabText(tab);
        return texts;
    };
    PosudekMetodika &methodology = *g_Posudek.metodika;
    MetodikaCena &methods = methodology.soucasna;
    methods.Porovnavaci = methods.Porovnavaci_poz = methods.Vynosova = methods.Vynosova_poz = false;

    shell.SetMode(FrameMode::Starting);
    EXPECT_THAT(tabs(), ElementsAre("Úvod"));
    shell.SetMode(FrameMode::NoValuation);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění", "ČÚZK KN"));
    shell.SetMode(FrameMode::Valuation);
    EXPECT_THAT(tabs(), ElementsAre("Úvod", "Ocenění", "Údaje", "Závěr / Výstupy", "ČÚZK KN"));

    methodology.DeveloperskyProjekt = true;
    notices::send(Notice::MethodsChanged);
    EXPECT_THAT(tabs(), IsSupersetOf({"Developerský projekt", "Analýza trhu"}));
    methodology.DeveloperskyProjekt = false;
    methods.Vynosova = methodology.Solar.ENABLE = methodology.Monitoring_ENABLE = true;
    notices::send(Notice::MethodsChanged);
    EXPECT_THAT(tabs(), IsSupersetOf({"Analýza nájemného", "FVE - Soláry", "Monitoring"}));
    EXPECT_FALSE(ribbon.isCategoryShown(ID_TAB_SROVN));

    // Only who loses his category is taken to another one.
    ribbon.setCurrentCategory(ID_TAB_FVE);
    methodology.Monitoring_ENABLE = false;
    notices::send(Notice::MonitoringSwitchChanged);
    EXPECT_EQ(ribbon.currentCategory(), ID_TAB_FVE);
    methodology.Solar.ENABLE = false;
    notices::send(Notice::SolarSwitchChanged);
    EXPECT_EQ(ribbon.currentCategory(), ID_TAB_OCENENI);
    Reset(methodology);
}
