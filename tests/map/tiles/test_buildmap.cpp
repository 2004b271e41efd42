#include "fixture.h"
#include "foundation/net/services.h"
#include "map/tiles/buildmap.h"
#include "support/tile_server.h"

#include <future>

using namespace std::chrono_literals;
using testing::IsEmpty;

struct BuildMapTest : CacheFixture {
    TileServer server;
    MapCanvas canvas;

    BuildMapTest() { canvas.cache = cache; }
    // So many pixels at that zoom, from the corner of a tile of every zoom.
    static geo::Box boxOf(int zoom, int width, int height)
    {
        const QPoint origin = QPoint(553, 347) * (tileSize << (zoom - 10));
        const double half = metresPerPixel(zoom + 5) / 2;
        const geo::Point from = worldPoint(origin, zoom), to = worldPoint(origin + QPoint(width, height), zoom);
        return {{from.x + half, to.y + half}, {to.x + half, from.y + half}};
    }
};

TEST_F(BuildMapTest, TheClosestZoomThatFitsIsTaken)
{
    const struct {
        MapLayer base;
        geo::Box box;
        int zoom;
        QSize tiles, part;
    } cases[] = {
        {MapLayer::OpenStreetMap, boxOf(19, 100, 50), 19, {3, 2}, {100, 50}},
        {MapLayer::Orthophoto, boxOf(19, 100, 50), 20, {3, 2}, {200, 100}},
        {MapLayer::OpenStreetMap, boxOf(18, 768, 512), 18, {3, 2}, {768, 512}},
        {MapLayer::OpenStreetMap, boxOf(18, 770, 512), 17, {3, 2}, {385, 256}},
        {MapLayer::None, boxOf(16, 4096, 257), 16, {16, 2}, {4096, 257}},
    };
    for (const auto &[base, box, zoom, tiles, part] : cases) {
        const BuiltMap map = BuildMap(canvas, {.base = base, .box = box, .maxTiles = {3, 2}});
        EXPECT_EQ(map.result, BuiltMap::Done);
        EXPECT_EQ(canvas.window().Zoom, zoom);
        EXPECT_EQ(QSize(canvas.window().TilesX, canvas.window().TilesY), tiles);
        EXPECT_EQ(map.part, QRect(QPoint(), part));
    }
    EXPECT_EQ(server.paths("/KN/17/").size(), 6);
    EXPECT_THAT(server.paths("/KN/16/"), IsEmpty()) << "it isn't drawn there";
}

TEST_F(BuildMapTest, WhatCannotSucceedFailsBeforeAnyDownload)
{
    BuiltMap map = BuildMap(canvas, {});
    EXPECT_EQ(map.result, BuiltMap::EmptyBox);
    EXPECT_EQ(map.log, "BuildMap: Podklad: 1, Overlay: 0, Tiles: (6 x 5), BOX: 0.0000000000,0.0000000000 - "
                       "0.0000000000,0.0000000000\r\nERROR (-3) EMPTY BOX");

    map = BuildMap(canvas, {.box = boxOf(16, 4097, 10), .maxTiles = {8, 6}});
    EXPECT_EQ(map.result, BuiltMap::TooLarge);
    EXPECT_TRUE(map.log.endsWith("\r\nERROR (-2) Calculated TilesX 17, TilesY 1"));

    canvas.cache.CacheRoot.clear();
    EXPECT_EQ(BuildMap(canvas, {.box = boxOf(19, 9, 9)}).result, BuiltMap::MissingTiles);
    EXPECT_THAT(server.paths(), IsEmpty());
}

TEST_F(BuildMapTest, NoMapIsBuiltWithoutItsOverlay)
{
    MapOrder order{.overlay = MapOverlay::Flood, .box = boxOf(19, 9, 9), .maxTiles = {2, 1}};
    server.behave(TileServer::Nonsense, "DIBAVOD");
    EXPECT_TRUE(BuildMap(canvas, order).log.endsWith("\r\nERROR (-1) Timeout\r\nMapu se nepodařilo stáhnout."));
    EXPECT_GE(server.paths("DIBAVOD").size(), 3);

    server.behave(TileServer::Good);
    const Tile damaged = TileWindow::spanning(19, worldPixels(order.box, 19)).tiles()[0];
    cache.store(MapLayer::Flood, damaged, "damaged");
    EXPECT_EQ(BuildMap(canvas, order).result, BuiltMap::Done);
    EXPECT_FALSE(cache.load(MapLayer::Flood, damaged).isNull());
    EXPECT_EQ(canvas.layers.OverlayOpacity, 0.8);

    services().floodMap = "";
    EXPECT_EQ(BuildMap(canvas, order).result, BuiltMap::NoService);
}

TEST_F(BuildMapTest, WaitingEndsWithItsJobOrItsTime)
{
    server.behave(TileServer::Slow);
    std::atomic<int> stop = 0;
    auto map =
        std::async(std::launch::async, [&] { return BuildMap(canvas, {.box = boxOf(19, 9, 9), .stop = &stop}); });
    ASSERT_TRUE(eventually([&] { return !server.paths().isEmpty(); }));
    stop = 1;
    EXPECT_TRUE(map.get().log.endsWith("Stahování mapy bylo přerušeno."));

    QString error;
    EXPECT_FALSE(fetchAndRender(canvas, town, nullptr, &error, 50ms));
    EXPECT_EQ(error, "Mapová služba neodpovídá.");
}

TEST_F(BuildMapTest, ALayerThatLetOneMapWaitInVainIsNotAwaitedAgain)
{
    const geo::Box cached = boxOf(19, 9, 9), other = boxOf(17, 1400, 1200);
    ASSERT_EQ(BuildMap(canvas, {.box = cached}).result, BuiltMap::Done);
    server.behave(TileServer::Slow, "/17/");
    SilentLayers silent;
    fill(MapLayer::Cadastre, town, 0);
    EXPECT_FALSE(fetchAndRender(canvas, town, nullptr, nullptr, 50ms, &silent));
    EXPECT_TRUE(silent.contains(MapLayer::OpenStreetMap));
    EXPECT_FALSE(silent.contains(MapLayer::Cadastre));

    EXPECT_TRUE(BuildMap(canvas, {.box = other, .silent = &silent}).log.endsWith("Mapová služba neodpovídá."));
    EXPECT_EQ(BuildMap(canvas, {.box = cached, .silent = &silent}).result, BuiltMap::Done);
}

TEST_F(BuildMapTest, ARefusedTileDoesNotCostTheNextMapsTheirs)
{
    SilentLayers silent;
    const MapOrder order{.box = boxOf(19, 9, 9), .silent = &silent};
    server.behave(TileServer::Failing);
    EXPECT_EQ(BuildMap(canvas, order).result, BuiltMap::MissingTiles);
    server.behave(TileServer::Good);
    EXPECT_EQ(BuildMap(canvas, order).result, BuiltMap::Done);
}

TEST_F(BuildMapTest, AServerThatCannotBeConnectedToIsToldFromOneThatRefuses)
{
    services().cadastralMap = "http://127.0.0.1:1";
    const BuiltMap map = BuildMap(canvas, {.box = boxOf(19, 9, 9)});
    EXPECT_EQ(map.result, BuiltMap::Unreachable);
    EXPECT_TRUE(map.log.endsWith("K mapovým službám se nelze připojit."));
}

TEST_F(BuildMapTest, ManyAreBuiltAtOnce)
{
    std::vector<std::future<QImage>> pictures;
    for (int i = 0; i < 8; ++i)
        pictures.push_back(std::async(std::launch::async, [this] {
            MapCanvas own = canvas;
            const BuiltMap map =
                BuildMap(own, {.overlay = MapOverlay::Noise, .box = boxOf(19, 400, 300), .maxTiles = {2, 2}});
            own.drawScaleBar(map.part);
            return own.picture(map.part);
        }));
    const QImage first = pictures[0].get();
    EXPECT_EQ(first.size(), QSize(400, 300));
    for (size_t i = 1; i < pictures.size(); ++i)
        EXPECT_TRUE(pictures[i].get() == first);
    EXPECT_EQ(server.paths().size(), 4 + 4 + 4) << "tiles of two layers and four sources of noise, each once";
}
