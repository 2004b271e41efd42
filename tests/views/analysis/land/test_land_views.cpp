#include "analysis/land/cardfilling.h"
#include "analysis/land/land_fixture.h"
#include "datacard/store/allcards.h"
#include "toolkit/forms/piechart.h"
#include "valuation/methodology.h"
#include "valuation/prices.h"
#include "views/analysis/land/chartview.h"
#include "views/analysis/land/install.h"
#include "views/analysis/land/landview.h"
#include "views/datacard/editor_fixture.h"

namespace {

constexpr char fillFarmland[] = "Vyplnit datové karty zem. pozemků", fillCosts[] = "Vyplnit nákladové ceny pozemků";

class LandViews : public EditorFixture {
protected:
    LandViews()
    {
        shapeLand(house, garden, field);
        installLand(shell);
    }
    QWidget &open(const char *kind)
    {
        QWidget *view = documents.open(kind);
        settle();
        return *view;
    }
};

} // namespace

TEST_F(LandViews, ACoefficientReachesTheListAndTheFilledCards)
{
    QWidget &view = open(View_Pozemky::kind);
    press(view, fillFarmland); // and No
    EXPECT_EQ(fieldCard().PorovnavaciP.Ceny_Lock, DKarta_PorovnavaciP::MarketAnalysis);
    user.willAnswer({user::Answer::Yes});
    press(view, fillFarmland);
    EXPECT_FALSE(fieldCard().changed || g_Posudek.zemedelskeCeny->changed);

    typeInCell(grid(view, "Ceny pozemků"), 0, "+- koef %", "10");
    settle();
    EXPECT_EQ(cellText(grid(view, "Ceny pozemků"), 0, "Cena"), "132 000.00");
    const Grid &parcels = grid(view, "Pozemky");
    EXPECT_EQ(cellText(parcels, parcels.rowOf(field.id), "Por. hodnota"), "240 000.00\r\n132 000.00");
    EXPECT_EQ(fieldCard().PorovnavaciP.porovnavaci_hodnota_parcela, 372000);

    choose(view, "Stanovení ceny podle", "KÚ / Druh");
    settle();
    EXPECT_EQ(fieldCard().PorovnavaciP.porovnavaci_hodnota_parcela, 360000);
    documents.closeAll();
    EXPECT_FALSE(g_Posudek.zemedelskeCeny->changed);
}

TEST_F(LandViews, ACardTakesThePriceOfARowThatWasMissing)
{
    // Filled in one grouping, and not valued while another was chosen.
    fillFarmlandCards(g_DKarty, g_Posudek);
    g_Posudek.zemedelskeCeny->Ceny.front().koeficient = 10;
    RecalculateAll(g_DKarty, g_Posudek);
    ASSERT_EQ(fieldCard().PorovnavaciP.porovnavaci_hodnota_parcela, 372000);
    g_Posudek.zemedelskeCeny->Metodika = ZemedelskePozemkyCeny::BySheet;

    open(View_Pozemky::kind);
    EXPECT_EQ(fieldCard().PorovnavaciP.porovnavaci_hodnota_parcela, 360000);
}

TEST_F(LandViews, ACostPriceWaitsForItsButton)
{
    QWidget &view = open(View_Pozemky::kind);
    choose(view, "Druh pozemku", "zahrada");
    ASSERT_EQ(grid(view, "Pozemky").rowCount(), 1);
    typeInCell(grid(view, "Přehled podle druhu pozemku"), 0, "Nákladová/m2", "150,5");
    settle();
    EXPECT_EQ(card<DKartaParcela>(garden).NakladovaP.cena_m2, 0);
    user.willAnswer({user::Answer::Yes});
    press(view, fillCosts);
    EXPECT_EQ(card<DKartaParcela>(garden).NakladovaP.cena_m2, 150.5);
    EXPECT_EQ(user.heard.last(), "Vyplněno datových karet: 1");
}

TEST_F(LandViews, TheyFollowTheMethodsAndTheSubject)
{
    QWidget &chart = open(View_Prehledy::kind);
    const auto &slices = control<PieChart>(chart, "Druhy pozemků")->slices();
    EXPECT_EQ(slices.at(0).label, "orná půda  9 000 m2");
    QWidget &view = open(View_Pozemky::kind);
    EXPECT_TRUE(isShown(view, "Ceny pozemků") && isShown(view, fillCosts));

    g_Posudek.metodika->ZemedelskePozemky = false;
    g_Posudek.metodika->soucasna.Nakladova = 0;
    notices::send(Notice::MethodsChanged);
    EXPECT_FALSE(isShown(view, "Ceny pozemků") || isShown(view, fillFarmland) || isShown(view, fillCosts));

    choose(view, "Katastrální území", "Brtnice");
    g_Posudek.RemoveLV(sheetOf("farm.xml"));
    notices::send(Notice::SubjectChanged);
    EXPECT_EQ(grid(view, "Pozemky").rowCount(), 2); // the filter went with its territory
    documents.activate(&chart);
    settle();
    EXPECT_EQ(slices.size(), 2u);
}

TEST(PieChart, LabelsOfThinSlicesStandApartAndInSight)
{
    for (const std::size_t large : {0, 5, 10}) {
        std::vector<PieChart::Slice> slices(11, {"ostat.pl.  1 m2", 1});
        slices[large].value = 1e6;
        PieChart chart("Druhy");
        chart.resize(chart.minimumSizeHint());
        chart.setSlices(slices);
        const std::vector<QRectF> places = chart.labelPlaces();
        for (const QRectF &place : places) {
            EXPECT_TRUE(QRectF(chart.rect()).contains(place)) << large;
            EXPECT_EQ(std::ranges::count_if(places, [&](const QRectF &other) { return other.intersects(place); }), 1);
        }
    }
}
