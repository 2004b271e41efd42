#include "../../pricedata/sales.h"
#include "inspector/selection.h"
#include "pricedata/loaded.h"
#include "pricedata/selection.h"
#include "support/cells.h"
#include "support/price_samples.h"
#include "support/test_frame.h"
#include "support/valuation_fixture.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/grid/grid.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/titleprices.h"
#include "views/pricedata/install.h"
#include "views/pricedata/pricetabs.h"
#include "views/valuation/legalrelations.h"
#include "wsdp/orderlists.h"

#include <QLabel>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class PriceWindows : public ValuationFixture, public TestFrame {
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
    Grid &grid(const ControlName &name) const { return *control<Grid>(page(), name); }
    bool isEnabled(const ControlName &name) const { return control<QWidget>(page(), name)->isEnabled(); }
    void press(const ControlName &name)
    {
        user.willAnswer({user::Answer::Yes});
        control<QAbstractButton>(page(), name)->click();
        QApplication::processEvents();
    }
    void tick(const ControlName &name, const QString &beginning) const
    {
        for (int row = 0; row < grid(name).rowCount(); ++row)
            if (grid(name).row(row)[0].text().startsWith(beginning)) {
                grid(name).select(row);
                return QTest::keyClick(&grid(name), Qt::Key_Space);
            }
        ADD_FAILURE() << beginning.toStdString();
    }
    QStringList column(const ControlName &name, const ColumnName &heading) const
    {
        return textsOf(grid(name), heading);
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
    EXPECT_FALSE(isEnabled("Načíst cenové údaje"));
    tick("Okresy", "Prachatice");
    tick("Obce a Katastrální území (ve vybraných okresech)", "Prachatice  [550094]");
    EXPECT_THAT(g_PriceDataSelection.territories, ElementsAre(prachatice, starePrachatice));
    EXPECT_EQ(grid("Obce a Katastrální území (ve vybraných okresech)").row(2)[5].ground, look::Colour::GreenMark);
    EXPECT_EQ(grid("Obce a Katastrální území (ve vybraných okresech)").row(3)[5].ground, look::Colour::YellowMark);
    EXPECT_THAT(control<QLabel>(page(), "Vybrané KÚ")->text().toStdString(), HasSubstr("chybí  3  (cena <= 30 Kč)"));

    press("Objednat (koupit) chybějící cenové údaje");
    ASSERT_EQ(g_WsdpPreparedPrices.size(), 1);
    const WSDP_CENY_LIST_Item item = std::exchange(g_WsdpPreparedPrices, {}).front();
    EXPECT_THAT((std::array{item.obec, item.KU_Kod, item.rok, item.mesicOd, item.mesicDo}),
                ElementsAre(550094, starePrachatice, 2023, 1, 3));
    EXPECT_TRUE(user.heard.last().startsWith("Bez přihlášení"));

    press("Načíst cenové údaje");
    ASSERT_EQ(tabs->currentPage(), View_CU_Tabs::Browsing);
    EXPECT_EQ(grid("Cenové údaje").rowCount(), 7);

    // The browsing tab that is there already takes the next load over.
    tabs->showPage(View_CU_Tabs::Selection);
    control<QAbstractButton>(page(), "2022")->click();
    press("Načíst cenové údaje");
    EXPECT_EQ(control<QLineEdit>(page(), "Cenové údaje")->text(), "16 / 16");
}

TEST_F(PriceWindows, ADistrictWithoutRecordsCanOnlyBeGivenUp)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    open();
    press("Zařadit KÚ z ocenění");
    EXPECT_THAT(g_PriceDataSelection.territories, ElementsAre(sheet.KU_Kod));
    EXPECT_EQ(control<QComboBox>(page(), "Zobrazovat")->currentText(), "pouze vybrané obce a KÚ");
    ASSERT_EQ(grid("Okresy").rowCount(), 1);

    const QString district = column("Okresy", "Okresy").first();
    press("zobrazit i okresy bez CÚ");
    tick("Okresy", district);
    tick("Okresy", "Benešov");
    EXPECT_THAT(g_PriceDataSelection.districts, IsEmpty());
    EXPECT_THAT(g_PriceDataSelection.territories, IsEmpty());
}

TEST_F(PriceWindows, ATerritoryFoundByNameCanBeOrderedThoughItsDistrictHasNoData)
{
    open();
    inNextDialog([](QWidget &dialog) {
        type(dialog, "KÚ", "hřebečná");
        control(dialog, "Zařadit vybrané KÚ")->click();
        dialog.close();
    });
    press("Najít obec / KÚ");
    EXPECT_THAT(column("Obce a Katastrální území (ve vybraných okresech)", "Území (Okres / Obec / KÚ)"),
                ElementsAre("Karlovy Vary", "Abertamy  [554979]", "Hřebečná  [600024]"));
    EXPECT_EQ(grid("Obce a Katastrální území (ve vybraných okresech)").currentRow(), 2);
    EXPECT_TRUE(isEnabled("Objednat (koupit) chybějící cenové údaje"));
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
    EXPECT_EQ(grid("Cenové údaje").horizontalScrollBar()->maximum(), 0);
    press("Filtrace");
    EXPECT_TRUE(grid("Druh a využití nemovitosti").isVisible());
    QApplication::processEvents();
    EXPECT_EQ(grid("Cenové údaje").horizontalScrollBar()->maximum(), 0);
    press("Filtrovat podle výběru");
    EXPECT_FALSE(grid("Druh a využití nemovitosti").isVisible());

    small.showPage(View_CU_Tabs::Selection);
    QApplication::processEvents();
    EXPECT_EQ(grid("Obce a Katastrální území (ve vybraných okresech)").horizontalScrollBar()->maximum(), 0);
}

// As between both panes on a screen of 1920 × 1080 at 200 %.
TEST_F(PriceWindows, ALowWindowShowsSomeSalesAndScrollsToTheButtonOfTheFilter)
{
    loadFourSales();
    View_CU_Tabs small(commands);
    tabs = &small;
    small.resize(470, 360);
    small.show();
    press("Filtrace");
    constexpr int sales = 2;
    EXPECT_GE(grid("Cenové údaje").viewport()->visibleRegion().boundingRect().height(), sales * look::rowHeight);
    auto *filter = control<QPushButton>(page(), "Filtrovat podle výběru");
    dynamic_cast<QScrollArea &>(page()).ensureWidgetVisible(filter);
    EXPECT_EQ(filter->visibleRegion().boundingRect(), filter->rect());
}

TEST_F(PriceWindows, TheSelectedRecordSurvivesSortingButNotItsFilter)
{
    loadFourSales();
    open();
    EXPECT_THAT(column("Cenové údaje", "Cena"), ElementsAre("300", "100", "200", "400"));
    QTest::keyClick(&grid("Cenové údaje"), Qt::Key_End);
    press("Mapa");
    EXPECT_THAT(centred, ElementsAre(std::pair(0, false), std::pair(0, true)));
    EXPECT_THAT(g_Selected.priceRecords(), ElementsAre(0, 3));

    // From the map: the list follows, and leaves the map where it is.
    g_Selected.selectPrices({.members = {{2, 0}}});
    choose(page(), "Řazení CÚ", "cena");
    QApplication::processEvents();
    EXPECT_THAT(column("Cenové údaje", "Cena"), ElementsAre("100", "200", "300", "400"));
    EXPECT_EQ(grid("Cenové údaje").currentRow(), 1);
    EXPECT_EQ(g_CenoveUdaje.records[2].Stav, KN_CenovyUdaj::Selected);
    EXPECT_THAT(column("Nemovitosti cenového údaje", "Druh, Využití"), ElementsAre("zahrada"));
    EXPECT_EQ(centred.size(), 2);

    for (const char *use : {"Stavby", "Jednotky", "Parcely", "orná půda"})
        tick("Druh a využití nemovitosti", use);
    press("CÚ pouze s vybranými nem");
    EXPECT_FALSE(isEnabled("Export průměrných cen pozemků"));
    press("Filtrovat podle výběru");
    EXPECT_THAT(column("Cenové údaje", "Cena"), ElementsAre("100", "400"));
    EXPECT_TRUE(isEnabled("Export průměrných cen pozemků"));
    EXPECT_FALSE(isEnabled("Mapa"));
    EXPECT_EQ(grid("Nemovitosti cenového údaje").rowCount(), 0);

    // A new window has everything ticked, so it shows everything.
    documents.close(tabs);
    open();
    EXPECT_EQ(grid("Cenové údaje").rowCount(), 4);
    EXPECT_FALSE(isEnabled("Export průměrných cen pozemků"));
}

TEST_F(PriceWindows, ClosingTheValuationForgetsAllButTheYears)
{
    load("house_with_garden.xml");
    open();
    press("Zařadit KÚ z ocenění");
    loadFourSales();
    tabs->showPage(View_CU_Tabs::Browsing);
    QTest::keyClick(&grid("Cenové údaje"), Qt::Key_End);

    g_Posudek.Close();
    EXPECT_EQ(grid("Cenové údaje").rowCount(), 0);
    EXPECT_EQ(grid("Nemovitosti cenového údaje").rowCount(), 0);
    EXPECT_THAT(g_Selected.prices.members, IsEmpty());
    tabs->showPage(View_CU_Tabs::Selection);
    EXPECT_EQ(grid("Obce a Katastrální území (ve vybraných okresech)").rowCount(), 0);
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
