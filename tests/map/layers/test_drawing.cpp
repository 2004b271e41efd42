// What the layers put on the map, judged by the pixels of a map without tiles.
#include "chapters/access.h"
#include "map/layers/datalayers.h"
#include "map/layers/fixture.h"
#include "map/layers/showing.h"
#include "map/layers/subject.h"

namespace {

constexpr QRgb white = 0xFFFFFFFF, red = 0xFFFF0000, green = 0xFF008000, grey = 0xFF808080, blue = 0xFF0000FF,
               orange = 0xFFFF8C00;

// The colour on white paper, with that part of its strength.
MATCHER_P2(IsTint, colour, strength, "")
{
    const auto near = [this](int seen, int full) { return std::abs(255 - (255 - full) * strength - seen) < 3; };
    return near(qRed(arg), qRed(colour)) && near(qGreen(arg), qGreen(colour)) && near(qBlue(arg), qBlue(colour));
}

struct Drawing : MapFixture {
    Drawing() { state.base_map = MapLayer::None; }

    static TileWindow windowAt(const geo::Point &point, int zoom)
    {
        return TileWindow::around(zoom, {worldPixel(point, zoom), QSize(1, 1)});
    }
    static QRgb colourAt(MapCanvas canvas, const geo::Point &point, const QPoint &aside = {})
    {
        canvas.compose([](MapLayer, const Tile &) { return QImage(); });
        return canvas.picture({canvas.pixel(point).toPoint() + aside, QSize(1, 1)}).pixel(0, 0);
    }
    QRgb seenAt(const geo::Point &point, int zoom = 18, const QPoint &aside = {}) const
    {
        return colourAt(drawMap(state, g_Posudek, windowAt(point, zoom)), point, aside);
    }
    // On its outline, where it has no valued neighbour.
    static geo::Point edge(const CUZK_RUIAN_Parcela &parcel) { return {parcel.Pos.x, parcel.box.max.y}; }
    // Within the circle of a marker there, beside its number.
    QRgb markerAt(const geo::Point &point) const { return seenAt(point, 15, {-16, 0}); }
};

} // namespace

TEST_F(Drawing, ValuedIsRedOthersGreyAndTheHighlightGreenButNeverInReports)
{
    LV_Item &sheet = load("house_with_garden.xml");
    const CUZK_RUIAN_Parcela &built = record(sheet, sheet.Parcely[0]), &garden = record(sheet, sheet.Parcely[1]);
    g_Posudek.sheets->setValued(sheet, &sheet.Parcely[1], false);
    EXPECT_EQ(seenAt(edge(built)), red);
    EXPECT_THAT(seenAt(built.Pos, 18, {1, 0}), testing::AnyOf(IsTint(red, 0.25), IsTint(red, 0.625))) << "the house";
    EXPECT_EQ(seenAt(edge(garden)), white);
    state.toggle(&MapState::show_all_lv);
    EXPECT_EQ(seenAt(edge(garden)), grey);

    ASSERT_TRUE(OnShowLvItemOnMap(state, *g_Posudek.sheets, sheet.key(&sheet.Parcely[0])));
    EXPECT_EQ(seenAt(edge(built)), green);
    for (int x = 0; x < 8; ++x) // across one stripe of the hatching
        EXPECT_LE(qRed(seenAt(built.Pos, 18, {x, 0})), qGreen(seenAt(built.Pos, 18, {x, 0}))) << "no red beneath";

    MapCanvas report;
    report.setWindow(windowAt(built.Pos, 18));
    Render_LV(report, *g_Posudek.sheets);
    EXPECT_EQ(colourAt(report, edge(built)), red);
}

TEST_F(Drawing, AHouseOfFortyUnitsIsAsTranslucentAsAnyOther)
{
    const LV_Item &sheet = load("block_of_flats.xml");
    const geo::Point house = record(sheet, sheet.Jednotky[0].Parcely[0]).Pos;
    for (int x = 0; x < 8; ++x)
        EXPECT_THAT(seenAt(house, 18, {x, 0}), testing::AnyOf(IsTint(red, 0.25), IsTint(red, 0.625)));
    EXPECT_THAT(markerAt(house), IsTint(red, 0.25));
}

TEST_F(Drawing, FromAfarEveryKindOfPropertyIsAMarker)
{
    const LV_Item &rights = load("building_right.xml");
    const CUZK_RUIAN_Parcela &land = record(rights, rights.PravaStavby[0].PARCELY[0]);
    EXPECT_THAT(markerAt(land.Pos), IsTint(red, 0.25));
    EXPECT_EQ(seenAt(edge(land), 16), red);

    LV_Item &sheet = load("burdened_house.xml");
    g_Posudek.sheets->setValued(sheet, {&sheet.Parcely[0], &sheet.Parcely[1]}, false);
    const geo::Point shed = record(sheet, sheet.Stavby[0].ParcelyStavby[0]).Pos;
    EXPECT_THAT(markerAt(shed), IsTint(red, 0.25));
    state.show_subject = false;
    EXPECT_EQ(markerAt(shed), white);
}

TEST_F(Drawing, LegalRelationsFollowTheFilterOfTheirSheet)
{
    LV_Item &sheet = load("house_with_garden.xml");
    const KN_JPV &way = sheet.CastB1[0];
    const geo::Point served = yard(sheet, sheet.Parcely[1]), serving = yard(sheet, way.Povinni.Parcely[0]);
    state.show_subject = false;
    state.show_legal = true;
    sheet.filter.showC = sheet.filter.showD = false;
    sheet.filter.Apply(sheet);
    EXPECT_THAT(seenAt(served), IsTint(orange, 0.25));
    EXPECT_THAT(seenAt(serving), IsTint(blue, 0.25));
    sheet.filter.onMap = false;
    EXPECT_EQ(seenAt(serving), white);
}

TEST_F(Drawing, RoadsAndRoutes)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    const CUZK_RUIAN_Parcela &road = street(sheet);
    const geo::Point onRoad{road.box.min.x + 50, road.Pos.y};
    Pristup &route = addRoute(*g_Posudek.pristupy, *g_Posudek.sheets, sheet.KU_Kod);
    addParcel(route, road, sheet.KU_Kod);
    EXPECT_EQ(seenAt(onRoad), white);
    state.show_roads = true;
    EXPECT_THAT(seenAt(onRoad), IsTint(0xFFFFA500, 0.25));
    EXPECT_EQ(seenAt(onRoad, 15), white);
    state.show_roads = false;
    state.show_access = true;
    EXPECT_THAT(seenAt(onRoad), IsTint(orange, 0.5));
    EXPECT_EQ(seenAt(route.auto_box.min), orange);
    route.is_user_box = 1;
    route.user_box = record(sheet, sheet.CastB1[0].Povinni.Parcely[0]).box;
    EXPECT_EQ(seenAt(route.auto_box.min), white);
    EXPECT_EQ(seenAt(route.user_box.max), orange);
}

TEST_F(Drawing, SalesAreBlueTheSelectedOneOrangeAndThoseFilteredOutAbsent)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    const CUZK_RUIAN_Parcela &first = record(sheet, sheet.Parcely[0]), &second = record(sheet, sheet.Parcely[1]);
    sell({&first, &second});
    selectLoadedPriceRecord(1);
    state.show_subject = false;
    state.show_prices = true;
    EXPECT_THAT(seenAt(first.Pos), IsTint(blue, 0.25));
    EXPECT_THAT(seenAt(second.Pos), IsTint(orange, 0.25));
    EXPECT_THAT(markerAt(first.Pos), IsTint(blue, 0.25));
    for (KN_CenovyUdaj &sale : g_CenoveUdaje.records)
        sale.Stav = KN_CenovyUdaj::FilteredOut;
    EXPECT_EQ(seenAt(first.Pos), white);
    EXPECT_EQ(markerAt(first.Pos), white);
}

TEST_F(Drawing, WithoutTheRegisterNothingIsDrawnAndTheMapSaysWhy)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    const geo::Point place = edge(record(sheet, sheet.Parcely[0]));
    EXPECT_EQ(missingTerritoryText(*g_Posudek.sheets), "");
    g_RuianManager.StopThread();
    EXPECT_TRUE(missingTerritoryText(*g_Posudek.sheets).startsWith("RUIAN data nejsou k dispozici."));
    g_RuianManager.ReleaseAll();
    EXPECT_EQ(seenAt(place), white);
    EXPECT_TRUE(missingTerritoryText(*g_Posudek.sheets).contains("Větrný Jeníkov"));
}
