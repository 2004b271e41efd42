#include "analysis/analyses.h"
#include "foundation/geo/projections.h"
#include "map/layers/datalayers.h"
#include "map/layers/fixture.h"
#include "map/pictures/comparablemaps.h"
#include "support/tile_server.h"
#include "uncalled/comparablemap.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"

#include <QTest>

namespace {

constexpr QRgb red = 0xFFFF0000, purple = 0xFF800080, blue = 0xFF0000FF, green = 0xFF008000;

// Around the pixels of that colour.
QRect placeOf(const QImage &picture, QRgb colour)
{
    QRect place;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.pixel(x, y) == colour)
                place |= QRect(x, y, 1, 1);
    return place;
}

struct ComparableMaps : MapFixture {
    ComparableMaps() { folders().mapCache = place.path(); }
    ~ComparableMaps() override { g_Analyzy.Clear(); }

    // So many metres of the map east of the subject.
    AnalyzaItem &advertise(AnalyzaList &list, double east) const
    {
        geo::Point degrees;
        EXPECT_TRUE(geo::g_MercatorToWgs84.forward(geo::Point{home.x + east, home.y}, degrees));
        AnalyzaItem &item = list.AddItem();
        item.db.POS_lon = degrees.x;
        item.db.POS_lat = degrees.y;
        return item;
    }
    AnalyzaItem &buyStreet() const
    {
        sell({&street(sheet)});
        AnalyzaItem &item = g_Analyzy.PP_P.AddItem();
        item.cu = {g_CenoveUdaje.records.at(0)};
        item.cu.Rizeni_id = 1;
        return item;
    }
    QImage drawn(const MapPicture &picture) const
    {
        EXPECT_TRUE(picture.isWritten()) << qPrintable(picture.error);
        return QImage(file.path);
    }

    TileServer server;
    LV_Item &sheet = load("house_with_garden.xml");
    const geo::Point home = record(sheet, sheet.Parcely[0]).Pos;
    const PictureFile file{place.filePath("map.png")};
};

} // namespace

TEST_F(ComparableMaps, AnAnalysisShowsItsOwnComparablesWholeBesideTheSubject)
{
    advertise(g_Analyzy.PI, 9000);
    advertise(g_Analyzy.PP, -40000);
    g_Analyzy.PP.SetDisabled(advertise(g_Analyzy.PP, -9000).id(), true);
    advertise(g_Analyzy.VI_P, -200);

    const QImage market = drawn(RenderPorovnavaciMap(g_Posudek, g_Analyzy, file));
    const QRect offer = placeOf(market, purple), subject = placeOf(market, red);
    EXPECT_NEAR(offer.width(), offer.height(), 2) << "not cut by the edge";
    EXPECT_GT(offer.left(), 0.8 * market.width());
    EXPECT_FALSE(subject.isEmpty());
    EXPECT_LT(subject.right(), 0.2 * market.width()) << "no room for those that aren't shown";
    EXPECT_TRUE(placeOf(market, blue).isEmpty() && placeOf(market, green).isEmpty());

    MetodikaCena &methods = g_Posudek.metodika->soucasna;
    methods.Vynosova_poz = 0;
    EXPECT_EQ(RenderVynosovaMap(g_Posudek, g_Analyzy, file).result, MapPicture::NothingToShow) << "not in the report";
    methods.Vynosova_poz = 1;
    const QImage rents = drawn(RenderVynosovaMap(g_Posudek, g_Analyzy, file));
    EXPECT_FALSE(placeOf(rents, green).isEmpty());
    EXPECT_GT(placeOf(rents, red).height(), 2 * MapCanvas::markerDiameter) << "outlines";
}

TEST_F(ComparableMaps, TheSubjectStaysInSightAmongNeighbours)
{
    for (const double away : {200.0, 9000.0}) { // as outlines, and from afar as a mark
        g_Analyzy.Clear();
        advertise(g_Analyzy.PI, away);
        const QRect subject = placeOf(drawn(RenderPorovnavaciMap(g_Posudek, g_Analyzy, file)), red);
        advertise(g_Analyzy.PI, 0);
        EXPECT_EQ(placeOf(drawn(RenderPorovnavaciMap(g_Posudek, g_Analyzy, file)), red), subject);
    }
}

TEST_F(ComparableMaps, NoPictureStaysWhenThereIsNothingToShow)
{
    g_Analyzy.PI.AddItem();
    advertise(g_Analyzy.PI, 40000);
    EXPECT_EQ(RenderPorovnavaciMap(g_Posudek, g_Analyzy, file).result, MapPicture::NothingToShow);
    EXPECT_EQ(renderComparableMap(AnalyzaItem(), {}, file).result, MapPicture::NothingToShow);

    const AnalyzaItem &near = advertise(g_Analyzy.PI, 100);
    EXPECT_EQ(renderComparableMap(near, {.metresAround = 0}, file).result, MapPicture::NothingToShow);
    drawn(RenderPorovnavaciMap(g_Posudek, g_Analyzy, file));
    g_Posudek.marketEvaluation->osm_okoli = 0;
    EXPECT_EQ(RenderPorovnavaciMap(g_Posudek, g_Analyzy, file).result, MapPicture::NothingToShow);
    EXPECT_FALSE(QFile::exists(file.path));
}

TEST_F(ComparableMaps, ASaleHasItsOutlineAndAMarkOfAFifteenthOfTheHeight)
{
    const QImage picture = drawn(renderComparableMap(buyStreet(), {.colour = purple}, file));
    EXPECT_NEAR(double(picture.width()) / picture.height(), 4.0 / 3, 0.01);
    EXPECT_NEAR(placeOf(picture, purple).height(), picture.height() / 15.0, 4);
    EXPECT_GT(placeOf(picture, blue).width(), picture.width() / 2);
}

TEST_F(ComparableMaps, TheWindowShowsTheAnalysesThatTheMethodsUse)
{
    advertise(g_Analyzy.PI, 1000);
    advertise(g_Analyzy.VI, -1000);
    MetodikaCena &methods = g_Posudek.metodika->soucasna;
    methods.Porovnavaci = methods.Porovnavaci_poz = methods.Vynosova = 0;
    methods.Vynosova_poz = 1;
    const auto shows = [this](QRgb colour) {
        MapCanvas canvas = drawMap(state, g_Posudek,
                                   TileWindow::around(14, {worldPixel(home, 14) - QPoint(200, 50), QSize(400, 100)}));
        canvas.compose([](MapLayer, const Tile &) { return QImage(); });
        return !placeOf(canvas.picture({canvas.pixel(home).toPoint() - QPoint(200, 50), QSize(400, 100)}), colour)
                    .isEmpty();
    };
    state.toggle(&MapState::show_legal);
    EXPECT_FALSE(shows(green));
    state.toggle(&MapState::show_analysis);
    EXPECT_FALSE(state.show_legal);
    EXPECT_TRUE(shows(green));
    EXPECT_FALSE(shows(purple));
    state.toggle(&MapState::show_prices);
    EXPECT_FALSE(shows(green));
}
