#include "fixture.h"
#include "foundation/net/services.h"
#include "map/tiles/downloadqueue.h"
#include "map/tiles/tiledownloader.h"
#include "support/tile_server.h"

#include <list>

using namespace std::chrono_literals;
using Progress = TileDownloader::Progress;
using testing::ElementsAre;
using testing::IsEmpty;

struct TileDownloaderTest : CacheFixture {
    static constexpr TileWindow oneTile{17, 70812, 44518, 1, 1};

    static Progress outcome(const TileDownloader &downloader)
    {
        eventually([&] { return downloader.progress() != Progress::Running; });
        return downloader.progress();
    }
    Progress fetch(MapLayer layer, const TileWindow &window) const
    {
        TileDownloader downloader(cache);
        EXPECT_EQ(downloader.Request(layer, window), 0);
        return outcome(downloader);
    }
};

TEST_F(TileDownloaderTest, EachServiceIsAskedInItsOwnWay)
{
    QCoreApplication::setApplicationVersion("1.2");
    const struct {
        MapLayer layer;
        const char *pathEnd, *userAgent;
    } cases[] = {
        {MapLayer::OpenStreetMap, "/17/70812/44518.png", "MerixCORE/1.2"},
        {MapLayer::Orthophoto, "/ORTOFOTO_WM/default/GoogleMapsCompatible/17/44518/70812", "MerixCORE/1.2"},
        {MapLayer::Cadastre, "/WMTS/default/KN/17/44518/70812", "MerixCORE/1.2"},
        {MapLayer::Flood,
         "&BBOX=1613127.02,6425907.98,1613432.77,6426213.73&WIDTH=256&HEIGHT=256&CRS=EPSG:3857&STYLES="
         "&TRANSPARENT=TRUE",
         "MerixCORE MAP"},
    };
    for (const auto &[layer, pathEnd, userAgent] : cases) {
        const TileServer server;
        EXPECT_EQ(fetch(layer, oneTile), Progress::Finished);
        ASSERT_EQ(server.paths().size(), 1);
        EXPECT_THAT(server.paths()[0].toStdString(), testing::EndsWith(pathEnd));
        EXPECT_EQ(server.lastUserAgent(), userAgent);
        EXPECT_FALSE(cache.load(layer, corner).isNull());
    }
    EXPECT_THAT(files().filter(".tmp"), IsEmpty());
}

TEST_F(TileDownloaderTest, WhatCannotBeFetchedIsRefusedEveryTime)
{
    const TileServer server;
    services().floodMap = "";
    writeFileSafely(folder.filePath("VB"), "in the way");
    const struct {
        QString root;
        MapLayer layer;
        TileWindow window;
    } cases[] = {
        {"", MapLayer::OpenStreetMap, town},
        {folder.filePath("gone"), MapLayer::OpenStreetMap, town},
        {folder.path(), MapLayer(4), town},
        {folder.path(), MapLayer::OpenStreetMap, {20, 0, 0, 1, 1}},
        {folder.path(), MapLayer::Overview, {22, 0, 0, 1, 1}},
        {folder.path(), MapLayer::Cadastre, {17, 0, 0, 1, 33}},
        {folder.path(), MapLayer::Flood, town},
        {folder.path(), MapLayer::Easements, town},
    };
    for (const auto &[root, layer, window] : cases) {
        TileDownloader downloader({root});
        EXPECT_EQ(downloader.Request(layer, window), -1) << int(layer);
        EXPECT_EQ(downloader.Request(layer, window), -1) << int(layer);
        EXPECT_NE(downloader.refusal(), "");
        EXPECT_FALSE(downloader.CheckTiles().complete());
    }
    EXPECT_THAT(server.paths(), IsEmpty());
}

TEST_F(TileDownloaderTest, OnlyMissingTilesOfTheWorldAreFetched)
{
    const TileServer server;
    fill(MapLayer::OpenStreetMap, {1, 0, 0, 2, 1}, 0);
    TileDownloader downloader(cache);
    downloader.Request(MapLayer::OpenStreetMap, {1, -1, -1, 4, 4});
    EXPECT_EQ(outcome(downloader), Progress::Finished);
    EXPECT_THAT(server.paths(), testing::UnorderedElementsAre("/1/0/1.png", "/1/1/1.png"));

    cache.DeleteWindowTiles(MapLayer::OpenStreetMap, {1, 0, 0, 1, 1});
    const TileCounts counts = downloader.CheckTiles();
    EXPECT_EQ(std::pair(counts.present, counts.total), std::pair(3, 4));
    EXPECT_TRUE(eventually([&] { return cache.has(MapLayer::OpenStreetMap, {1, 0, 0}); }));
}

TEST_F(TileDownloaderTest, BadAnswersNeverEnterTheCache)
{
    for (const auto manner : {TileServer::Failing, TileServer::Nonsense, TileServer::WrongSize, TileServer::Cut}) {
        TileServer server;
        server.behave(manner);
        std::list<TileDownloader> downloaders;
        for (const MapLayer layer : {MapLayer::OpenStreetMap, MapLayer::Orthophoto, MapLayer::Flood, MapLayer::Noise})
            downloaders.emplace_back(cache).Request(layer, oneTile);
        for (const TileDownloader &downloader : downloaders)
            EXPECT_EQ(outcome(downloader), Progress::Failing) << manner;
        EXPECT_THAT(files(), IsEmpty()) << manner;
    }
}

TEST_F(TileDownloaderTest, AFailedTileIsTriedAgainAfterEverLongerPauses)
{
    TileServer server;
    server.behave(TileServer::Failing, "70812/44518");
    std::atomic<int> arrivals = 0;
    TileDownloader downloader(cache, [&] { ++arrivals; });
    const auto start = std::chrono::steady_clock::now();
    downloader.Request(MapLayer::OpenStreetMap, town);
    EXPECT_EQ(outcome(downloader), Progress::Failing);
    EXPECT_GE(std::chrono::steady_clock::now() - start, 100ms + 200ms);
    EXPECT_EQ(arrivals, 3);

    server.behave(TileServer::Good);
    EXPECT_TRUE(eventually([&] { return arrivals == 4; }));
    EXPECT_EQ(DownloadQueue::pauseAfter(9), 25600ms);
    EXPECT_EQ(DownloadQueue::pauseAfter(1000), 30s);
}

TEST_F(TileDownloaderTest, ANewcomerDoesNotInheritTheFailuresOfOthers)
{
    TileServer server;
    server.behave(TileServer::Failing);
    TileDownloader window(cache);
    window.Request(MapLayer::OpenStreetMap, oneTile);
    EXPECT_EQ(outcome(window), Progress::Failing);
    server.behave(TileServer::Good);
    EXPECT_EQ(fetch(MapLayer::OpenStreetMap, oneTile), Progress::Finished);
}

TEST_F(TileDownloaderTest, OpenStreetMapGetsTwoDownloadsAtOnceFromAllAndEachTileOnce)
{
    TileServer server;
    server.behave(TileServer::Slow, ".png");
    std::list<TileDownloader> downloaders;
    for (int shift = 0; shift < 4; ++shift)
        downloaders.emplace_back(cache).Request(MapLayer::OpenStreetMap, {17, 70812 + shift, 44518, 3, 2});
    ASSERT_TRUE(eventually([&] { return server.paths(".png").size() >= 2; }));
    EXPECT_EQ(fetch(MapLayer::Cadastre, town), Progress::Finished) << "other servers needn't wait";
    EXPECT_EQ(server.paths(".png").size(), 2);

    server.behave(TileServer::Good);
    for (const TileDownloader &downloader : downloaders)
        EXPECT_EQ(outcome(downloader), Progress::Finished);
    EXPECT_EQ(server.paths(".png").size(), 6 * 2);
}

TEST_F(TileDownloaderTest, WhoeverLeavesStopsHisDownloadsButNotThoseOfOthers)
{
    TileServer server;
    server.behave(TileServer::Slow);
    std::optional<TileDownloader> leaving(cache);
    leaving->Request(MapLayer::OpenStreetMap, {17, 70812, 44518, 2, 1});
    ASSERT_TRUE(eventually([&] { return server.paths().size() == 2; }));
    TileDownloader staying(cache);
    staying.Request(MapLayer::OpenStreetMap, {17, 70812, 44518, 1, 2});
    leaving.reset();
    ASSERT_TRUE(eventually([&] { return server.paths().size() == 3; })) << "a connection has become free";

    server.behave(TileServer::Good);
    EXPECT_EQ(outcome(staying), Progress::Finished);
    EXPECT_EQ(server.paths().size(), 3);
    EXPECT_FALSE(cache.has(MapLayer::OpenStreetMap, {17, 70813, 44518}));
}

TEST_F(TileDownloaderTest, TheProgramCanEndWhileDownloadsRun)
{
    std::atomic<int> begun = 0;
    const auto endless = [&begun](HttpSession &, const std::atomic<int> &stop) {
        for (++begun; !stop;)
            std::this_thread::sleep_for(1ms);
        return Download::Failed;
    };
    const auto quick = [](HttpSession &, const std::atomic<int> &) { return Download::Arrived; };
    DownloadQueue queue(2);
    queue.place(this, {{{"endless", endless}, {"quick", quick}}});
    EXPECT_TRUE(eventually([&] { return begun == 1 && queue.outstanding(this).downloads == 1; }));
}

TEST_F(TileDownloaderTest, AServerWithoutConnectionsIsGivenUpBeforeEveryTileWasTriedButNotABusyOne)
{
    const auto answering = [](const std::vector<Download::Result> &results) {
        DownloadQueue::Order order;
        for (int i = 0; i < 1000; ++i)
            order.downloads.push_back({QString::number(i), [result = results[i % results.size()]](auto &, auto &) {
                                           std::this_thread::sleep_for(50ms);
                                           return result;
                                       }});
        return order;
    };
    DownloadQueue dead(2), busy(2);
    dead.place(this, answering({Download::NoConnection}));
    busy.place(this,
               answering({Download::NoConnection, Download::NoConnection, Download::NoConnection, Download::Failed}));
    EXPECT_TRUE(eventually([&] { return dead.outstanding(this).isUnreachable; }));
    EXPECT_EQ(dead.outstanding(this).failures, 0);
    EXPECT_FALSE(busy.outstanding(this).isUnreachable);
}

TEST_F(TileDownloaderTest, TooLargeAWindowOfFloodsComesAtHalfItsSize)
{
    constexpr QRgb blue = 0xFF0000FF, red = 0xFFFF0000;
    const TileServer server([](const QString &, const QSize &size) {
        QImage picture = plainPicture(0, size);
        picture.setPixel(size.width() - 1, 0, blue);
        return picture;
    });
    fill(MapLayer::Flood, {17, 0, 1, 1, 1}, red);
    fetch(MapLayer::Flood, {17, 0, 0, 16, 1});
    fetch(MapLayer::Flood, {17, 0, 1, 17, 1});
    EXPECT_EQ(server.paths("WIDTH=4096&HEIGHT=256").size(), 1);
    EXPECT_EQ(server.paths("WIDTH=2176&HEIGHT=128").size(), 1);
    const QImage whole = cache.load(MapLayer::Flood, {17, 15, 0}), doubled = cache.load(MapLayer::Flood, {17, 16, 1});
    EXPECT_THAT((std::array{whole.pixel(255, 0), whole.pixel(254, 0)}), ElementsAre(blue, 0));
    EXPECT_THAT((std::array{doubled.pixel(254, 1), doubled.pixel(253, 1)}), ElementsAre(blue, 0));
    EXPECT_EQ(cache.load(MapLayer::Flood, {17, 0, 1}).pixel(0, 0), red) << "what was there stays";
}

TEST_F(TileDownloaderTest, NoiseIsTheLoudestOfAllFourSources)
{
    TileServer server([](const QString &path, const QSize &size) {
        const std::map<QString, std::array<QRgb, 3>> sources = {
            {"Aglomerace_Celek_Ldvn", {0xFFFFFF72, 0xFF123456, 0xFF001F9C}},
            {"Letiste_Ldvn", {0xFFE50000, 0x80E50000, 0}},
            {"Silnice_Ldvn", {0, 0, 0xFFFFC200}},
            {"Zeleznice_Ldvn", {0xFF62146E, 0, 0}},
        };
        QImage picture = plainPicture(0, size);
        for (int x = 0; x < 3; ++x)
            picture.setPixel(x, 0, sources.at(path.section('/', 4, 4))[x]);
        return picture;
    });
    server.behave(TileServer::Failing, "Silnice");
    EXPECT_EQ(fetch(MapLayer::Noise, oneTile), Progress::Failing);
    EXPECT_THAT(files(), IsEmpty());

    server.behave(TileServer::Good);
    EXPECT_EQ(fetch(MapLayer::Noise, oneTile), Progress::Finished);
    const QImage tile = cache.load(MapLayer::Noise, corner);
    EXPECT_THAT((std::array{tile.pixel(0, 0), tile.pixel(1, 0), tile.pixel(2, 0)}),
                ElementsAre(0xFF6214E5, 0, 0xFF001F9C));
}
