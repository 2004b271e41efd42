#include "analysis/analysiswiring.h"
#include "foundation/geo/projections.h"
#include "support/analyses_fixture.h"
#include "support/sample_territories.h"
#include "support/test_frame.h"
#include "support/tile_server.h"
#include "valuation/comparables.h"
#include "views/analysis/evaluationview.h"
#include "views/datacard/editor_fixture.h"

#include <QPlainTextEdit>

namespace {

using View = View_AnalyzaVyhodnoceni;
constexpr quint32 arableLand = 2, flats = category::Residential;

struct EvaluationView : SampleTerritories, AnalysesFixture, TestFrame {
    EvaluationView()
    {
        folders().mapCache = place.path();
        addEvaluationViews(shell);
        frame.show();
        giveFlatArea(50);
        for (const double price : {40000, 50000, 90000})
            addComparable(g_Analyzy.PI, flats, price);
        notices::receive(Notice::CardsRecalculate, &shell, [this] { ++recalculations; });
    }
    ~EvaluationView() override
    {
        documents.closeAll();
        settle();
    }

    static void settle()
    {
        for (int round = 0; round < 4; ++round)
            QApplication::processEvents();
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    QWidget &open(const char *kind = View::marketKind)
    {
        QWidget *view = documents.open(kind);
        settle();
        return *view;
    }
    static void clickCategory(Grid &table, quint32 code)
    {
        QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.cellRect(table.rowOf(code + 1), 0).center());
    }
    double priceOfFlat() const { return flatCard().CenyRekap.PorovnavaciHodnota; }

    int recalculations = 0;
};

} // namespace

TEST_F(EvaluationView, TheChosenPriceReachesTheCardsAndATextDoesNot)
{
    QWidget &view = open();
    Grid &table = grid(view, "Analýza trhu - vyhodnocení");
    EXPECT_EQ(priceOfFlat(), 50 * 60000);
    EXPECT_FALSE(isShown(view, "Vyhodnocení"));
    clickCategory(table, flats);
    EXPECT_FALSE(control<QLineEdit>(view, "vlastní hodnota")->isEnabled());

    press(view, "medián z cen");
    settle();
    EXPECT_EQ(priceOfFlat(), 50 * 50000);
    press(view, "vlastní hodnota");
    EXPECT_EQ(view.focusWidget(), control<QLineEdit>(view, "vlastní hodnota"));
    settle();
    EXPECT_EQ(priceOfFlat(), 50 * 50000);
    type(view, "vlastní hodnota", "55000");
    settle();
    EXPECT_EQ(priceOfFlat(), 50 * 55000);
    EXPECT_EQ(cellText(table, 0, "Určená cena"), "55 000\r\n\r\n(vlastní)");

    recalculations = 0;
    QTest::keyClicks(control<QPlainTextEdit>(view, "Vyhodnocení"), "Podle polohy.");
    settle();
    EXPECT_EQ(cellText(table, 0, "Vyhodnocení"), "Podle polohy.");
    EXPECT_EQ(recalculations, 0);

    documents.closeAll();
    settle();
    reopen();
    EXPECT_EQ(*g_Posudek.marketEvaluation->List.at(0).vyhodnoceni, "Podle polohy.");
    EXPECT_EQ(g_Posudek.marketEvaluation->chosenPrice(flats), 55000);
}

TEST_F(EvaluationView, ThePanelStaysWithItsCategoryAndGoesWithIt)
{
    const QUuid sold = addComparable(g_Analyzy.PP, category::Hotel, 30000);
    QWidget &view = open();
    Grid &table = grid(view, "Analýza trhu - vyhodnocení");
    clickCategory(table, category::Hotel);
    EXPECT_EQ(cellText(table, table.currentRow(), "analýza"), "0  +  1");

    addComparable(g_Analyzy.PI, category::Storage, 9000); // comes before it
    postAnalysesChanged();
    settle();
    EXPECT_EQ(shown(view, "Kategorie ploch"), "provozní - hotel");

    g_Analyzy.PP.DeleteItem(sold);
    postAnalysesChanged();
    settle();
    EXPECT_FALSE(isShown(view, "Vyhodnocení"));
}

TEST_F(EvaluationView, LandHasAsManyDecimalsAsItsPriceTakes)
{
    addComparable(g_Analyzy.VI, flats, 212.5);
    addComparable(g_Analyzy.VI_P, arableLand, 0.0245);
    const Grid &table = grid(open(View::rentKind), "Analýza nájmu - vyhodnocení");
    EXPECT_EQ(cellText(table, table.rowOf(flats + 1), "Určená cena"), "213\r\n\r\n(průměr)");
    EXPECT_EQ(cellText(table, table.rowOf(arableLand + 1), "Určená cena"), "0.0245\r\n\r\n(průměr)");
}

TEST_F(EvaluationView, TheMapIsDrawnAnewOnlyWhenItWouldDiffer)
{
    const TileServer server;
    QWidget &view = open();
    EXPECT_FALSE(isShown(view, "Nastavit mapu"));

    const QString path = g_Posudek.folders.work + "/V_Porovnavaci.png";
    const auto moveComparable = [&](double east) {
        const geo::Point corner = g_Posudek.sheets->GetKUBox(g_Posudek.sheets->GetMainKU()).max;
        geo::Point degrees;
        ASSERT_TRUE(geo::g_MercatorToWgs84.forward(geo::Point{corner.x + east, corner.y}, degrees));
        g_Analyzy.PI.items[0].db.POS_lon = degrees.x;
        g_Analyzy.PI.items[0].db.POS_lat = degrees.y;
        postAnalysesChanged();
        settle();
        ASSERT_TRUE(QTest::qWaitFor([&view] { return !isShown(view, "Mapa se připravuje"); }, 60'000));
    };
    moveComparable(500);
    EXPECT_TRUE(isShown(view, "Mapa předmětu ocenění a nemovitostí z analýzy"));
    ASSERT_TRUE(QImage(1, 1, QImage::Format_Mono).save(path));
    moveComparable(500);
    EXPECT_EQ(QImage(path).width(), 1);
    moveComparable(900);
    EXPECT_GT(QImage(path).width(), 1);

    inNextMenu("vypnout mapu");
    press(view, "Nastavit mapu");
    EXPECT_EQ(g_Posudek.marketEvaluation->osm_okoli, 0u);
    EXPECT_FALSE(QFile::exists(path) || isShown(view, "Mapa předmětu ocenění a nemovitostí z analýzy"));
}
