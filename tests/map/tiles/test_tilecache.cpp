#include "fixture.h"
#include "map/tiles/cachecleanup.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

struct TileCacheTest : CacheFixture {
    void write(const QString &name, const QDateTime &time) const
    {
        QFile file(folder.filePath(name));
        CreateFolderPath(QFileInfo(file).path());
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("tile") && file.flush());
        file.setFileTime(time, QFile::FileModificationTime);
    }
    static QDateTime hoursAgo(int hours) { return QDateTime::currentDateTime().addSecs(-3600 * hours); }
};

TEST_F(TileCacheTest, TilesLieInBucketsOfTheirLayer)
{
    cache.store(MapLayer::Orthophoto, corner, "photo");
    cache.store(MapLayer::Flood, corner, "flood");
    EXPECT_TRUE(cache.store(MapLayer::FloodTiles, corner, "again")) << "as when two programs fetch the same tile";
    EXPECT_THAT(files(), ElementsAre("DBV/17/70800_44500/70812_44518.png", "ORTO/17/70800_44500/70812_44518.jpg"));
    EXPECT_EQ(cache.GetLayerCacheSize(MapLayer::Orthophoto), 5u);

    fill(MapLayer::Cadastre, town, 0);
    cache.DeleteWindowTiles(MapLayer::Cadastre, {17, 70811, 44518, 2, 9});
    EXPECT_THAT(files().filter("KN"),
                ElementsAre("KN/17/70800_44500/70813_44518.png", "KN/17/70800_44500/70813_44519.png"));
}

TEST_F(TileCacheTest, WithoutARootNothingIsTouched)
{
    const TileCache none{QString()};
    EXPECT_EQ(none.GetLayerFolder(MapLayer::OpenStreetMap), "");
    EXPECT_FALSE(none.store(MapLayer::OpenStreetMap, corner, "tile"));
    EXPECT_FALSE(MapCacheCleanup().start(none, {}));
}

TEST_F(TileCacheTest, TheCleanupDeletesLeftoversAndWhatIsTooOld)
{
    write("OSM/17/0_0/old.png", hoursAgo(61 * 24 + 1));
    write("OSM/17/0_0/good.png", hoursAgo(60 * 24 + 20));
    write("OSM/17/0_0/foreign.txt", hoursAgo(9000));
    write("VB/17/0_0/1_1.png.3f.tmp", hoursAgo(2));
    write("VB/17/0_0/being_written.tmp", hoursAgo(0));
    write("KN/17/0_0/today.png", hoursAgo(23));
    write("KN/17/0_0/yesterday.png", hoursAgo(25));
    write("ORTO/17/0_0/before.jpg", QDateTime({2025, 2, 28}, {23, 0}));
    write("ORTO/17/0_0/after.jpg", QDateTime({2025, 3, 1}, {0, 30}));
    write("HLUK/17/0_0/old.png", hoursAgo(367 * 24));
    MapCacheCleanup cleanup(0ms);
    ASSERT_TRUE(cleanup.start(cache, {.orto = 99999, .kn = 0}));
    ASSERT_TRUE(eventually([&] { return FileExists(folder.filePath("CleanMark.txt")); }));
    cleanup.Stop();
    EXPECT_THAT(files(),
                UnorderedElementsAre("CleanMark.txt", "OSM/17/0_0/good.png", "OSM/17/0_0/foreign.txt",
                                     "KN/17/0_0/today.png", "ORTO/17/0_0/after.jpg", "VB/17/0_0/being_written.tmp"));
    QByteArray marker;
    ReadFileBytes(folder.filePath("CleanMark.txt"), marker);
    EXPECT_EQ(marker.toHex(), "fffe7800");
}

TEST_F(TileCacheTest, TheCleanupIsDueAfterFiveDaysAndUntilItHasFinished)
{
    MapCacheCleanup cleanup(1h);
    write("CleanMark.txt", hoursAgo(5 * 24 - 1));
    EXPECT_FALSE(cleanup.start(cache, {}));
    write("CleanMark.txt", hoursAgo(5 * 24));
    EXPECT_TRUE(cleanup.start(cache, {}));
    cleanup.Stop();
    EXPECT_TRUE(cleanup.start(cache, {}));
}

TEST_F(TileCacheTest, ValiditiesThatTheFileDoesNotNameKeepTheirDefaults)
{
    const QString path = folder.filePath("Config_Map.xml");
    Map_Cfg validity;
    EXPECT_EQ(validity.Load(path), -1);
    writeFileSafely(path, "<Nemovitosti_MapCfg>\r\n\t<DAYS_10_KN>7</DAYS_10_KN>\r\n</Nemovitosti_MapCfg>\r\n");
    EXPECT_EQ(validity.Load(path), 0);
    EXPECT_EQ(validity.kn, 7u);
    EXPECT_EQ(validity.ov, 180u);
}
