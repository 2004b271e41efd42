#include "datacard/store/cardchanges.h"
#include "valuation/methodology.h"
#include "views/datacard/editor_fixture.h"

#include <QShortcut>

using CardWindow = EditorFixture;
using testing::ElementsAre;
using enum TabId;

static QStringList tabsOf(const DKartaBase &card)
{
    QStringList titles;
    for (const TabRule &rule : tabRules())
        if (rule.kind == card.GetKind() && (!rule.applies || rule.applies(card)))
            titles += rule.title;
    return titles;
}

TEST_F(CardWindow, OpensOnceForEachStateAndKeepsFour)
{
    g_Posudek.metodika->CenaSB = true;
    CreateFutureCard(g_DKarty, g_Posudek, fieldCard(), CardKind::Building);
    CardTab &first = openTab(house);
    EXPECT_EQ(&openTab(house), &first);
    EXPECT_EQ(windowOf(house)->views().size(), 1);
    type(first, "Úprava výpočtu podílu +-", "5");

    openTab(field);
    EXPECT_EQ(windowOf(field)->windowTitle(), "S: " + *fieldCard().Nazev);
    EXPECT_EQ(windowOf(field, true)->windowTitle(), "B: " + *fieldCard().Nazev);
    for (const bool future : {false, true}) {
        documents.activate(windowOf(field, future));
        notices::send(Notice::OpenDataCard, {.property = field});
        EXPECT_EQ(documents.active(), windowOf(field, future)) << "the one that was used last";
    }
    openTab(flat);
    openTab(garden);
    EXPECT_FALSE(windowOf(house));
    EXPECT_EQ(documents.views().size(), 4);
    EXPECT_EQ(told.selected.back(), garden);
}

TEST_F(CardWindow, MakesAMissingCardButNoneForAnOverview)
{
    LV_Item &farm = sheetOf("farm.xml");
    const PropertyKey unvalued = farm.key(&farm.ParcelyZE.front());
    farm.source = SheetSource::Overview;
    notices::send(Notice::OpenDataCard, {.property = unvalued});
    EXPECT_FALSE(g_DKarty.find(keyOf(unvalued)));
    EXPECT_TRUE(documents.views().empty());

    farm.source = SheetSource::Extract;
    EXPECT_EQ(openTab(unvalued).card().DK_Typ, CardType::OldParcel);
}

TEST_F(CardWindow, TabsFollowTheMethodology)
{
    MetodikaCena &methods = g_Posudek.metodika->soucasna;
    methods.Porovnavaci_poz = methods.Vynosova_poz = 1;
    applyMethodology();
    CardTab &tab = openTab(field);
    EXPECT_THAT(tabsOf(fieldCard()), ElementsAre("Informace", "Nákladová", "Porovnávací", "Výnosová"));
    EXPECT_TRUE(windowOf(field)->isPageVisible(int(Income)));
    press(tab, "Necenotvorná nemovitost (popíše se ale neoceňuje)");
    EXPECT_FALSE(windowOf(field)->isPageVisible(int(Income)));
    EXPECT_THAT(tabsOf(fieldCard()), ElementsAre("Informace", "Nákladová"));

    EXPECT_THAT(tabsOf(houseCard()), ElementsAre("Informace", "PENB", "Provedení", "Tech. stav", "Prostor / Nákladová",
                                                 "Nákladová pozemek", "Výměry / Porovnávací", "Výnosová"));
    methods.Nakladova = methods.Vynosova = 0;
    houseCard().stavbaKN = {};
    houseCard().PozOdpocet.Odpocet = true;
    applyMethodology();
    EXPECT_THAT(tabsOf(houseCard()), ElementsAre("Informace", "PENB", "Provedení", "Tech. stav", "Prostor / Nákladová",
                                                 "Porovnávací pozemek", "Výměry / Porovnávací", "Odpočet pozemku"));
}

TEST_F(CardWindow, KeepsItsTabUntilTheCardNeedsItNoMore)
{
    houseCard().Vymery.Vymery.resize(2);
    houseCard().Vymery.Vymery[0].nazev = "sklep";
    CardTab &tab = openTab(house, Areas);
    g_Posudek.Save(); // which sorts the rows
    settle();
    EXPECT_EQ(windowOf(house)->currentPage(), int(Areas));
    EXPECT_EQ(cellText(grid(tab, "Výměry"), 1, "Místnost / prostor"), "sklep");

    told = {};
    beginCell(grid(tab, "Výměry"), 0, "Místnost / prostor", "půda");
    notices::send(Notice::CardsChanged);
    settle();
    EXPECT_EQ(windowOf(house)->currentPage(), int(Areas));
    EXPECT_TRUE(takeOverInput(&tab));
    EXPECT_EQ(*houseCard().Vymery.Vymery[0].nazev, "půda");

    g_Posudek.metodika->soucasna.Vynosova = 1;
    applyMethodology();
    type(openTab(house, Income), "Kapitalizační míra [%]", "5");
    g_Posudek.metodika->soucasna.Vynosova = 0;
    applyMethodology();
    EXPECT_EQ(windowOf(house)->currentPage(), int(Information));
    EXPECT_FALSE(windowOf(house)->isPageVisible(int(Income)));
    EXPECT_EQ(houseCard().Vynosova.kapitalizace, 5);
}

TEST_F(CardWindow, BeginsInItsFirstInput)
{
    notices::send(Notice::OpenDataCard, {.property = house});
    settle();
    EXPECT_EQ(frame.focusWidget(), control<QWidget>(*windowOf(house)->currentTab(), "Popis stavby"));
}

TEST_F(CardWindow, EditsTheCardThatAReloadPutsInItsPlace)
{
    CardTab &tab = openTab(house, Areas);
    type(tab, "Korekce hodnoty", "5");
    StartLoad(g_Posudek);
    settle();
    EXPECT_EQ(houseCard().Vymery.korekce_proc, 5);
    type(openTab(house, Areas), "Korekce hodnoty", "7");
    documents.closeAll();
    reopen();
    EXPECT_EQ(houseCard().Vymery.korekce_proc, 7);
}

TEST_F(CardWindow, HelpGivesWayOnASmallScreenUnlessItIsAskedFor)
{
    frame.resize(1920, 1080);
    CardTab &tab = openTab(house, Areas);
    EXPECT_TRUE(isShown(tab, "Výměry a porovnávací hodnota"));
    frame.resize(800, 600);
    settle();
    EXPECT_FALSE(isShown(tab, "Výměry a porovnávací hodnota"));
    for (QShortcut *shortcut : windowOf(house)->findChildren<QShortcut *>())
        if (shortcut->key() == QKeySequence("F1"))
            emit shortcut->activated();
    EXPECT_TRUE(isShown(tab, "Výměry a porovnávací hodnota"));
}
