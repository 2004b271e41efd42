#include "../../pricedata/sales.h"
#include "../valuation/controls.h"
#include "../valuation/valuation_fixture.h"
#include "inspector/selection.h"
#include "pricedata/loaded.h"
#include "pricedata/selection.h"
#include "support/price_samples.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/grid/grid.h"
#include "valuation/open/titleprices.h"
#include "views/pricedata/install.h"
#include "views/pricedata/pricetabs.h"
#include "views/shell/shell.h"
#include "views/valuation/legalrelations.h"
#include "wsdp/orderlists.h"

#include <QLabel>
#include <QScrollBar>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

enum Control { Territories = 1016, Uses = 1043, Districts = 1084, Count = 1092, Records = 1342, Properties = 1343 };

class PriceWindows : public ValuationFixture {
protected:
    PriceWindows()
    {
        installPriceData(shell);
        frame.resize(1366, 768);
        frame.show();
        g_PriceDataSelection.years = {2023};
        g_PriceDataSelection.yearsInitialised = true;
        notices::receive(Notice::ShowPriceRecordOnMap, &shell, [this](const SaleNotice &data) {
            if (data.record >= 0)
                centred.emplace_back(data.record, data.opensMap);
        });
    }

    void open()
    {
        commands.run(ID_WSDP_CUDAJE);
        tabs = qobject_cast<View_CU_Tabs *>(documents.find(View_CU_Tabs::kind));
        QApplication::processEvents();
    }
    QWidget &page() const { return *tabs->view(tabs->currentPage()); }
    Grid &grid(int id) const { return *control<Grid>(page(), id); }
    bool isEnabled(int id) const { return control<QWidget>(page(), id)->isEnabled(); }
    void press(int id)
    {
        user.willAnswer({user::Answer::Yes});
        control<QAbstractButton>(page(), id)->click();
        QApplication::processEvents();
    }
    void tick(int id, const QString &beginning) const
    {
        for (int row = 0; row < grid(id).rowCount(); ++row)
            if (grid(id).row(row)[0].text().startsWith(beginning)) {
                grid(id).select(row);
                return QTest::keyClick(&grid(id), Qt::Key_Space);
            }
        ADD_FAILURE() << beginning.toStdString();
    }
    QStringList column(int id, int number) const
    {
        QStringList texts;
        for (int row = 0; row < grid(id).rowCount(); ++row)
            texts += grid(id).row(row)[number].text();
        return texts;
    }

    // Two sales of one field, a flat and a garden.
    static void loadFourSales()
    {
        constexpr quint32 field = 2, garden = 5;
        KN_CenoveUdaje sales{{sale({parcel(field, 100)}, 400), sale({unit(UnitUse::Flat)}, 300),
                              sale({parcel(garden, 10)}, 200), sale({parcel(field, 100)}, 100)}};
        for (quint64 number = 0; KN_CenovyUdaj & record : sales.records) {
            record.Listina_id = ++number;
            record.Nemovitosti[0].IdKN = 70 + number % 3;
        }
        setLoadedPriceData(std::move(sales));
    }

    PriceFolders prices;
    Commands commands;
    Documents documents{commands};
    FrameWindow frame{documents, Ribbon::Main};
    Shell shell{frame};
    View_CU_Tabs *tabs = nullptr;
    std::vector<std::pair<qint64, bool>> centred;
};

} // namespace

TEST_F(PriceWindows, TickedTerritoriesAreLoadedAndTheRestIsOrdered)
{
    cacheInventedSales({prachatice, 2023, 1, 12}, 4);
    cacheInventedSales({prachatice, 2022, 1, 12}, 9);
    cacheInventedSales({starePrachatice, 2023, 4, 12}, 3);
    open();
    EXPECT_FALSE(isEnabled(1060));
    tick(Districts, "Prachatice");
    tick(Territories, "Prachatice  [550094]");
    EXPECT_THAT(g_PriceDataSelection.territories, ElementsAre(prachatice, starePrachatice));
    EXPECT_EQ(grid(Territories).row(2)[5].ground, look::Colour::GreenMark);
    EXPECT_EQ(grid(Territories).row(3)[5].ground, look::Colour::YellowMark);
    EXPECT_THAT(control<QLabel>(page(), Count)->text().toStdString(), HasSubstr("chybí  3  (cena <= 30 Kč)"));

    press(1061);
    ASSERT_EQ(g_WsdpPreparedPrices.size(), 1);
    const WSDP_CENY_LIST_Item item = std::exchange(g_WsdpPreparedPrices, {}).front();
    EXPECT_THAT((std::array{item.obec, item.KU_Kod, item.rok, item.mesicOd, item.mesicDo}),
                ElementsAre(550094, starePrachatice, 2023, 1, 3));
    EXPECT_TRUE(user.heard.last().startsWith("Bez přihlášení"));

    press(1060);
    ASSERT_EQ(tabs->currentPage(), View_CU_Tabs::Browsing);
    EXPECT_EQ(grid(Records).rowCount(), 7);

    // The browsing tab that is there already takes the next load over.
    tabs->showPage(View_CU_Tabs::Selection);
    control<QAbstractButton>(page(), 2022)->click();
    press(1060);
    EXPECT_EQ(control<QLineEdit>(page(), Count)->text(), "16 / 16");
}

TEST_F(PriceWindows, ADistrictWithoutRecordsCanOnlyBeGivenUp)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    open();
    press(1316);
    EXPECT_THAT(g_PriceDataSelection.territories, ElementsAre(sheet.KU_Kod));
    EXPECT_EQ(control<QComboBox>(page(), 1002)->currentText(), "pouze vybrané obce a KÚ");
    ASSERT_EQ(grid(Districts).rowCount(), 1);

    const QString district = column(Districts, 0).first();
    press(1204);
    tick(Districts, district);
    tick(Districts, "Benešov");
    EXPECT_THAT(g_PriceDataSelection.districts, IsEmpty());
    EXPECT_THAT(g_PriceDataSelection.territories, IsEmpty());
}

TEST_F(PriceWindows, ATerritoryFoundByNameCanBeOrderedThoughItsDistrictHasNoData)
{
    open();
    inNextDialog([](QWidget &dialog) {
        type(dialog, 1045, "hřebečná");
        control(dialog, 1107)->click();
        dialog.close();
    });
    press(1040);
    EXPECT_THAT(column(Territories, 0), ElementsAre("Karlovy Vary", "Abertamy  [554979]", "Hřebečná  [600024]"));
    EXPECT_EQ(grid(Territories).currentRow(), 2);
    EXPECT_TRUE(isEnabled(1061));
}

// As between both panes on a screen of 1366 × 768.
TEST_F(PriceWindows, ASmallWindowNeedsNoScrollingSideways)
{
    loadFourSales();
    View_CU_Tabs small(commands);
    tabs = &small;
    small.resize(755, 580);
    small.show();
    QApplication::processEvents();
    EXPECT_EQ(grid(Records).horizontalScrollBar()->maximum(), 0);
    press(1088);
    EXPECT_TRUE(grid(Uses).isVisible());
    QApplication::processEvents();
    EXPECT_EQ(grid(Records).horizontalScrollBar()->maximum(), 0);
    press(1089);
    EXPECT_FALSE(grid(Uses).isVisible());

    small.showPage(View_CU_Tabs::Selection);
    QApplication::processEvents();
    EXPECT_EQ(grid(Territories).horizontalScrollBar()->maximum(), 0);
}

TEST_F(PriceWindows, TheSelectedRecordSurvivesSortingButNotItsFilter)
{
    loadFourSales();
    open();
    EXPECT_THAT(column(Records, 2), ElementsAre("300", "100", "200", "400"));
    QTest::keyClick(&grid(Records), Qt::Key_End);
    press(1094);
    EXPECT_THAT(centred, ElementsAre(std::pair(0, false), std::pair(0, true)));
    EXPECT_THAT(g_Selected.priceRecords(), ElementsAre(0, 3));

    // From the map: the list follows, and leaves the map where it is.
    g_Selected.selectPrices({.members = {{2, 0}}});
    choose(page(), 1376, "cena");
    QApplication::processEvents();
    EXPECT_THAT(column(Records, 2), ElementsAre("100", "200", "300", "400"));
    EXPECT_EQ(grid(Records).currentRow(), 1);
    EXPECT_EQ(g_CenoveUdaje.records[2].Stav, KN_CenovyUdaj::Selected);
    EXPECT_THAT(column(Properties, 1), ElementsAre("zahrada"));
    EXPECT_EQ(centred.size(), 2);

    for (const char *use : {"Stavby", "Jednotky", "Parcely", "orná půda"})
        tick(Uses, use);
    press(1091);
    EXPECT_FALSE(isEnabled(1093));
    press(1089);
    EXPECT_THAT(column(Records, 2), ElementsAre("100", "400"));
    EXPECT_TRUE(isEnabled(1093));
    EXPECT_FALSE(isEnabled(1094));
    EXPECT_EQ(grid(Properties).rowCount(), 0);

    // A new window has everything ticked, so it shows everything.
    documents.close(tabs);
    open();
    EXPECT_EQ(grid(Records).rowCount(), 4);
    EXPECT_FALSE(isEnabled(1093));
}

TEST_F(PriceWindows, ClosingTheValuationForgetsAllButTheYears)
{
    load("house_with_garden.xml");
    open();
    press(1316);
    loadFourSales();
    tabs->showPage(View_CU_Tabs::Browsing);
    QTest::keyClick(&grid(Records), Qt::Key_End);

    g_Posudek.Close();
    EXPECT_EQ(grid(Records).rowCount(), 0);
    EXPECT_EQ(grid(Properties).rowCount(), 0);
    EXPECT_THAT(g_Selected.prices.members, IsEmpty());
    tabs->showPage(View_CU_Tabs::Selection);
    EXPECT_EQ(grid(Territories).rowCount(), 0);
    EXPECT_THAT(g_PriceDataSelection.years, ElementsAre(2023));
}

TEST_F(PriceWindows, AnAcquisitionTitleLeadsToWhatWasPaid)
{
    LV_Item &sheet = load("house_with_garden.xml");
    KN_CenovyUdaj paid = sale({parcel(2)}, 4'150'000);
    paid.KU = sheet.KU_Kod;
    paid.Rizeni_V = "V-4112/2019-707";
    paid.Nemovitosti[0].IdKN = 55;
    const QString path = cacheFilePath({sheet.KU_Kod, 2019, 1, 6}, 1);
    QDir().mkpath(QFileInfo(path).path());
    ASSERT_TRUE(KN_CenoveUdaje{{paid}}.save(path));
    StartLoad(g_Posudek);
    StartLoad(g_Posudek);
    EXPECT_EQ(titlePrices().records.size(), 1);

    sheet.filter.showE = true;
    View_LV_JPV2 relations(sheet.key());
    relations.resize(1200, 2000);
    Grid &rows = *relations.findChild<Grid *>();
    relations.show();
    for (int row = 0; row < rows.rowCount(); ++row)
        if (rows.row(row)[5].text() == "prohlížet CÚ")
            QTest::mouseClick(rows.viewport(), Qt::LeftButton, {}, rows.cellRect(row, 5).center());
    ASSERT_TRUE(g_Selected.purchaseRecord());
    EXPECT_EQ(g_Selected.purchaseRecord()->cena, 4'150'000);

    // A property shows its sales among the loaded records.
    g_Selected.select({sheet.KU_Kod, sheet.LV_Cislo, PropertyKind::Parcel, 55});
    EXPECT_THAT(g_Selected.priceRecords(), IsEmpty());
    setLoadedPriceData({{sale({parcel(2)}), paid}});
    EXPECT_THAT(g_Selected.priceRecords(), ElementsAre(1));

    g_Posudek.Close();
    EXPECT_THAT(titlePrices().records, IsEmpty());
}
