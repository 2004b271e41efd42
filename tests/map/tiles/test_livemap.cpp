#include "fixture.h"
#include "foundation/net/services.h"
#include "map/tiles/livemap.h"
#include "support/tile_server.h"

#include <QPainter>
#include <QSignalSpy>

constexpr QRgb red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF;

struct LiveMapTest : CacheFixture {
    static constexpr MapLayers streets{MapLayer::OpenStreetMap};

    TileServer server{[](const QString &, const QSize &size) { return plainPicture(green, size); }};
    LiveMap map;

    MapCanvas canvasOf(const MapLayers &layers, const TileWindow &window) const
    {
        MapCanvas canvas;
        canvas.cache = cache;
        canvas.layers = layers;
        canvas.setWindow(window);
        return canvas;
    }
    // Of a view whose first pixel lies so far from the town's corner.
    QImage frame(const QPoint &offset = {}, int zoom = town.Zoom, double ratio = 1) const
    {
        const QRect view(town.pixels().topLeft() * std::ldexp(1, zoom - town.Zoom) + offset, QSize(600, 400));
        QImage screen(view.size() * ratio, QImage::Format_RGB32);
        screen.setDevicePixelRatio(ratio);
        QPainter painter(&screen);
        map.paint(painter, zoom, view);
        return screen;
    }
    bool completes(const TileWindow &window) const
    {
        return eventually([&] { return map.shown().window == window && map.shown().complete(); });
    }
};

TEST_F(LiveMapTest, AServerThatCannotBeReachedIsToldThoughNothingComes)
{
    services().openStreetMap = "http://127.0.0.1:1";
    map.show(canvasOf(streets, town));
    EXPECT_TRUE(eventually([&] { return map.shown().problem == "K mapovým službám se nelze připojit."; }));
}

TEST_F(LiveMapTest, ShowsWhatIsThereAndTellsWhenMoreHasCome)
{
    server.behave(TileServer::Slow);
    fill(MapLayer::OpenStreetMap, {17, 70812, 44518, 1, 2}, red);
    EXPECT_EQ(frame().pixel(0, 0), MapCanvas::missingColour);
    MapCanvas canvas = canvasOf(streets, town);
    canvas.DrawBox(TileWindow{17, 70813, 44518, 1, 1}.box(), blue);
    QSignalSpy changes(&map, &LiveMap::changed);
    map.show(canvas);
    ASSERT_TRUE(eventually([&] { return !changes.isEmpty(); }));
    EXPECT_EQ(frame().pixel(100, 100), red);
    EXPECT_EQ(frame().pixel(300, 100), MapCanvas::missingColour);
    EXPECT_EQ(frame().pixel(256, 100), blue);
    EXPECT_EQ(map.shown().counts.at(MapLayer::OpenStreetMap).present, 2);

    server.behave(TileServer::Good);
    ASSERT_TRUE(completes(town));
    EXPECT_EQ(frame().pixel(300, 100), green);
    EXPECT_EQ(frame().pixel(256, 100), blue);
}

TEST_F(LiveMapTest, TheFinishedPictureFollowsPanningAndZoomingAtOnce)
{
    fill(MapLayer::OpenStreetMap, {17, 70812, 44518, 1, 1}, red);
    map.show(canvasOf(streets, town), 2);
    ASSERT_TRUE(completes(town));
    const QImage panned = frame({-50, 0}, 17, 2);
    EXPECT_EQ(panned.pixel(99, 0), MapCanvas::missingColour);
    EXPECT_EQ(panned.pixel(100, 0), red);
    EXPECT_EQ(panned.pixel(620, 0), green);
    EXPECT_EQ(frame({}, 18).pixel(505, 0), red);
    EXPECT_EQ(frame({}, 16).pixel(130, 0), green);

    server.behave(TileServer::Slow);
    const TileWindow closer{18, 2 * town.TileX, 2 * town.TileY, 3, 2};
    map.show(canvasOf(streets, closer));
    ASSERT_TRUE(eventually([&] { return map.shown().window == closer; }));
    EXPECT_FALSE(map.shown().complete());
    EXPECT_EQ(frame({}, 18).pixel(511, 0), red) << "coarser tiles stand in";
    EXPECT_EQ(frame({}, 18).pixel(512, 0), green);

    const TileWindow farther{16, town.TileX / 2, town.TileY / 2, 2, 1};
    map.show(canvasOf(streets, farther));
    ASSERT_TRUE(eventually([&] { return map.shown().window == farther; }));
    EXPECT_EQ(frame({}, 16).pixel(127, 127), red) << "and finer ones";
    EXPECT_EQ(frame({}, 16).pixel(128, 127), green);
    EXPECT_EQ(frame({}, 16).pixel(256, 127), MapCanvas::missingColour);
}

TEST_F(LiveMapTest, DamagedAndDeletedTilesAreFetchedAgain)
{
    fill(MapLayer::OpenStreetMap, {17, 70813, 44518, 1, 2}, red);
    cache.store(MapLayer::OpenStreetMap, corner, "damaged");
    map.show(canvasOf(streets, town));
    ASSERT_TRUE(completes(town));
    EXPECT_EQ(frame().pixel(0, 0), green);

    cache.DeleteWindowTiles(MapLayer::OpenStreetMap, town);
    map.reload();
    EXPECT_TRUE(eventually([&] { return frame().pixel(300, 0) == green; }));
}

TEST_F(LiveMapTest, NothingIsAwaitedThatCannotCome)
{
    const TileWindow close{20, 566496, 356144, 1, 1}, world{0, -1, -1, 3, 3};
    map.show(
        canvasOf({.BaseLayer = MapLayer::OpenStreetMap, .KnLayer = true, .OvLayer = true, .FloodLayer = true}, close));
    EXPECT_TRUE(completes(close));
    map.show(canvasOf(streets, world));
    EXPECT_TRUE(completes(world));
    EXPECT_EQ(server.paths().size(), 2);

    cache.CacheRoot.clear();
    map.show(canvasOf(streets, town));
    EXPECT_TRUE(completes(town));
    EXPECT_EQ(map.shown().problem, "Adresář pro mapy neexistuje.");
}
