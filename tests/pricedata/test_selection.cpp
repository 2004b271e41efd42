#include "cadastre/territory/ruiancache.h"
#include "foundation/files.h"
#include "foundation/notices.h"
#include "pricedata/loaded.h"
#include "pricedata/loading.h"
#include "pricedata/selectioncommands.h"
#include "sales.h"
#include "support/price_samples.h"
#include "support/ruian_world.h"
#include "support/test_user.h"

#include <QFile>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using Codes = QList<quint32>;

class PriceSelection : public testing::Test {
protected:
    static constexpr quint32 districtOfPrachatice = 3306, townOfPrachatice = 550094, townOfAbertamy = 554979;
    static constexpr auto yes = user::Answer::Yes;

    PriceSelection()
    {
        cacheInventedSales({prachatice, 2019, 11, 12}, 2);
        cacheInventedSales({prachatice, 2023, 1, 6}, 3);
        cacheInventedSales({prachatice, 2023, 7, 12}, 4);
        cacheInventedSales({prachatice, 2024, 1, 4}, 5);
        cacheInventedSales({starePrachatice, 2023, 4, 6}, 1);
        cacheInventedSales({starePrachatice, 2023, 8, 12}, 1);
    }

    // Each row with its tick, its cells and the first letter of its colour.
    static void describe(const std::vector<TerritoryRow> &rows, QStringList &lines)
    {
        for (const TerritoryRow &row : rows) {
            lines += QString(" -x"[row.check()]) + ' ' + QStringList(row.cells.begin(), row.cells.end()).join('|')
                     + QString(" gyr"[row.colour()]).trimmed();
            describe(row.children, lines);
        }
    }
    QStringList lines() const
    {
        QStringList all;
        describe(tree.rows(), all);
        return all;
    }

    PriceFolders place;
    TestUser user;
    PriceDataSelection &selection = g_PriceDataSelection;
    TerritoryTree tree{selection, {2024, 6, 15}};
};

TEST_F(PriceSelection, TheTreeTellsWhatIsThereAndWhatIsMissing)
{
    EXPECT_THAT(selection.years, ElementsAre(2022, 2023, 2024));
    ASSERT_EQ(listedDistricts(selection).size(), 1);
    EXPECT_EQ(listedDistricts(selection)[0].records, 16);
    selection.showsDistrictsWithoutData = true;
    EXPECT_EQ(listedDistricts(selection).size(), 77);

    selection.years.erase(2022);
    selection.districts = {districtOfPrachatice};
    tree.fill();
    EXPECT_EQ(tree.summary(), "");
    EXPECT_FALSE(tree.rows()[0].children[0].startsExpanded());
    tree.tick(TerritoryRow::Municipality, townOfPrachatice, true);
    EXPECT_THAT(lines(), ElementsAre("x Prachatice|||||", "x Prachatice  [550094]|2 / 8|16|11/2019 - 4/2024||",
                                     "x Prachatice  [732630]||14|11/2019 - 4/2024|12|16 / 16g",
                                     "x Staré Prachatice  [732711]||2|4/2023 - 12/2023|2|8 / 16y"));
    EXPECT_EQ(tree.summary(),
              "KÚ:  celkem    2    z toho\r\n        se všemi CÚ  1,    s částí CÚ  1,    bez CÚ  0\r\n\r\n"
              "CÚ:  celkem    14\r\n\r\n"
              "KU*měsíc:  celkem    32    z toho\r\n        k dispozici  24,    chybí  8  (cena <= 80 Kč)");

    const TerritoryRow &town = tree.rows()[0].children[0];
    EXPECT_TRUE(tree.tip(TerritoryRow::Months, &town.children[1])
                    .text.endsWith("staré)\r\n\r\n2023 -          4 5 6    8 9 10 11 12 "));
    EXPECT_TRUE(tree.tip(TerritoryRow::Period, &town.children[0]).text.contains("     11 12 \r\n2023 - 1 2 3"));
    EXPECT_EQ(tree.tip(TerritoryRow::Period, &town).text, tree.tip(TerritoryRow::Period, nullptr).text);

    EXPECT_THAT(OnOrderMissing(tree), IsEmpty());
    user.willAnswer({yes});
    EXPECT_THAT(OnOrderMissing(tree),
                ElementsAre(PriceMonths{starePrachatice, 2023, 1, 3}, PriceMonths{starePrachatice, 2023, 7, 7},
                            PriceMonths{starePrachatice, 2024, 1, 4}));

    selection.years = {2024};
    tree.tick(TerritoryRow::Territory, prachatice, false);
    tree.fill();
    EXPECT_THAT(lines().mid(1), ElementsAre("- Prachatice  [550094]|2 / 8|16|11/2019 - 4/2024||",
                                            "  Prachatice  [732630]||14|11/2019 - 4/2024|5|4 / 4",
                                            "x Staré Prachatice  [732711]||2|4/2023 - 12/2023||0 / 4r"));
    selection.districts = {};
    tree.fill();
    EXPECT_THAT(selection.territories, IsEmpty());
}

TEST_F(PriceSelection, ThePresentYearExpectsMonthsUpToTwoBeforeThePresentOne)
{
    CacheListing cache;
    const CenoveUdajeCacheInfo nothing(abertamy, cache);
    for (const auto &[month, expected] : {std::pair(1, 0u), {2, 0}, {3, 1}, {12, 10}}) {
        const QDate today(2024, month, 28);
        EXPECT_EQ(nothing.coverage({2013, 2024, 2025}, today).expectedMonths, expected);
        EXPECT_EQ(nothing.missingMonths({2013, 2024, 2025}, today).size(), expected > 0);
    }
}

TEST_F(PriceSelection, AMonthThatHasComeEarlyMakesUpForNoOther)
{
    cacheInventedSales({prachatice, 2024, 5, 5}, 1);
    cacheInventedSales({starePrachatice, 2024, 2, 5}, 1);
    selection.years = {2024};
    selection.districts = {districtOfPrachatice};
    selection.territories = {prachatice, starePrachatice};
    tree.fill();
    EXPECT_THAT(lines().mid(2), ElementsAre("x Prachatice  [732630]||15|11/2019 - 5/2024|6|5 / 4g",
                                            "x Staré Prachatice  [732711]||3|4/2023 - 5/2024|1|4 / 4y"));
    EXPECT_TRUE(tree.summary().endsWith("chybí  1  (cena <= 10 Kč)")) << qPrintable(tree.summary());
}

TEST_F(PriceSelection, WhatIsAddedByNameStaysWhereTheTreeListsIt)
{
    OnAddTerritory(tree, prachatice);
    EXPECT_THAT(user.heard,
                ElementsAre("Přidat do výběru\r\n    KÚ:      Prachatice (732630)\r\n    obec:  Prachatice "
                            "(550094)\r\n    okres: Prachatice\r\n\r\nZařadí se vybrané KÚ.\r\nSeznam obvykle "
                            "zobrazuje pouze KÚ kde jsou dostupné cenové údaje."));
    EXPECT_THAT(selection.territories, IsEmpty());

    user.willAnswer({yes, yes, yes, yes});
    OnAddTerritory(tree, starePrachatice);
    OnAddTerritory(tree, abertamy); // neither its district nor its municipality has any data
    tree.fill();
    EXPECT_EQ(selection.territories, (Codes{starePrachatice, abertamy}));

    tree.setDisplay(PriceDataSelection::OnlySelected);
    OnAddMunicipality(tree, townOfAbertamy);
    EXPECT_EQ(selection.territories, (Codes{starePrachatice, abertamy, hrebecna}));

    tree.setDisplay(PriceDataSelection::All);
    tree.tickAll(true);
    EXPECT_GT(selection.territories.size(), 300);
    OnClearSelection(tree);
    EXPECT_THAT(lines(), IsEmpty());
    EXPECT_EQ(selection.display, PriceDataSelection::WithData);
    EXPECT_EQ(selection.years.size(), 3);
}

TEST_F(PriceSelection, AnOrderOfNothingIsToldSo)
{
    selection.years = {2023};
    user.willAnswer({yes, yes});
    OnAddTerritory(tree, prachatice);
    EXPECT_THAT(OnOrderMissing(tree), IsEmpty());
    EXPECT_TRUE(user.heard.last().endsWith("nechybí."));
}

TEST_F(PriceSelection, TheSubjectsSurroundingsReplaceIt)
{
    // Areas of 4 km in a row, under the codes of real territories.
    constexpr quint32 bechovice = 601527;
    const RuianWorld world{.areas = 4};
    world.writeIndex(folders().ruianCache);
    const QString index = folders().ruianCache + '/' + ruianIndexName;
    QByteArray bytes;
    ReadFileBytes(index, bytes);
    writeFileSafely(
        index, bytes.replace(">600017<", ">600024<").replace(">600018<", ">601527<").replace(">600019<", ">732630<"));
    const geo::Point middle = world.records(1).parcely[12].Pos;
    const SheetPlace sheets[] = {{hrebecna, {}}, {hrebecna, {middle, middle}}, {starePrachatice, {}}};
    const auto selected = [&] { return std::set(selection.territories.begin(), selection.territories.end()); };

    CUZK_RUIAN_Manager ruian;
    OnAddValuationTerritoriesAndNeighbours(tree, sheets, ruian);
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_THAT(selected(), IsEmpty());
    ruian.setup(folders().ruianCache, {});
    ruian.start();
    ASSERT_TRUE(ruian.waitForAreas(0));

    OnAddValuationTerritoriesAndNeighbours(tree, sheets, ruian);
    EXPECT_THAT(selected(), ElementsAre(abertamy, hrebecna, bechovice, starePrachatice));
    EXPECT_THAT(selection.districts, ElementsAre(districtOfPrachatice, 3403, 9999));
    OnAddValuationTerritories(tree, {});
    EXPECT_EQ(selected().size(), 4);

    selection.distance = 1;
    OnAddTerritoriesWithinDistance(tree, sheets, ruian);
    EXPECT_THAT(selected(), ElementsAre(hrebecna, starePrachatice));
    selection.distance = 7;
    OnAddTerritoriesWithinDistance(tree, sheets, ruian);
    EXPECT_EQ(selected().size(), 5);

    OnAddValuationTerritories(tree, sheets);
    EXPECT_THAT(selected(), ElementsAre(hrebecna, starePrachatice));
    user.willAnswer({yes});
    OnAddTerritoryAndNeighbours(tree, abertamy, ruian);
    EXPECT_THAT(selected(), ElementsAre(abertamy, hrebecna, starePrachatice));
}

TEST_F(PriceSelection, LoadsEachSaleOfItsYearsOnceAndIsForgottenWithTheValuation)
{
    QObject view;
    std::vector<std::size_t> told;
    notices::receive(Notice::PriceRecordsReplaced, &view, [&](auto) { told.push_back(g_CenoveUdaje.records.size()); });
    EXPECT_FALSE(OnLoadPriceData(selection));
    EXPECT_THAT(user.heard, IsEmpty());

    // The first half of the year was bought twice, the sales of the second lie in both territories, a name tells an
    // absurd count, and one file is damaged.
    QFile::copy(CacheListing().FindCenoveUdajeFile(prachatice, 2023, 7),
                cacheFilePath({starePrachatice, 2023, 9, 9}, 4));
    QFile::copy(CacheListing().FindCenoveUdajeFile(prachatice, 2023, 6),
                cacheFilePath({prachatice, 2023, 1, 7}, 4'000'000'000));
    const QString damaged = CacheListing().FindCenoveUdajeFile(starePrachatice, 2023, 8);
    writeFileSafely(damaged, "<CUZK_Ceny><CenoveUdaje><Rizeni/>");
    selection.territories = {starePrachatice, prachatice};
    selection.years = {2023};
    user.willAnswer({yes});
    ASSERT_TRUE(OnLoadPriceData(selection));
    EXPECT_EQ(shownPriceRecordsText(), "8 / 8");
    EXPECT_EQ(g_CenoveUdaje.records[0].KU, starePrachatice);
    EXPECT_EQ(g_CenoveUdaje.records[7].Stav, KN_CenovyUdaj::Shown);
    EXPECT_EQ(g_CenoveUdajeCounts.buildings[BuildingUse::FamilyHouse], 2);
    EXPECT_TRUE(user.heard.last().contains(damaged));

    selection.years = {2001};
    EXPECT_FALSE(OnLoadPriceData(selection));
    EXPECT_TRUE(user.heard.last().contains("nemáte žádné"));
    EXPECT_EQ(shownPriceRecordsText(), "8 / 8") << "what was loaded stays";
    selection.years = {2023};

    selection.distance = 5;
    ResetPriceDataSelection();
    EXPECT_EQ(shownPriceRecordsText(), "0 / 0");
    EXPECT_THAT(told, ElementsAre(0, 8, 0));
    EXPECT_THAT(selection.territories, IsEmpty());
    EXPECT_EQ(selection.distance, 5);
    EXPECT_THAT(TerritoryTree(selection).selection.years, ElementsAre(2023));
}
