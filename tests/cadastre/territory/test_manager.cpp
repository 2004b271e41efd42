#include "cadastre/territory/ruiancache.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/files.h"
#include "support/ruian_world.h"
#include "support/sftp_server.h"
#include "support/test_user.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>

#include <gmock/gmock.h>

#include <filesystem>

#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

// Shares by sshfs set the other one of a file's times to now instead of leaving it.
static bool isOnSshfs = false;
extern "C" int futimens(int file, const timespec times[2]) noexcept
{
    timespec set[] = {times[0], times[1]};
    for (timespec &time : set)
        if (isOnSshfs && time.tv_nsec == UTIME_OMIT)
            time.tv_nsec = UTIME_NOW;
    return int(syscall(SYS_utimensat, file, nullptr, set, 0));
}

class RuianManager : public testing::Test {
protected:
    static constexpr quint32 code = RuianWorld::firstCode;

    static void SetUpTestSuite() { server = std::make_unique<SftpServer>(); }
    static void TearDownTestSuite() { server.reset(); }

    RuianManager()
    {
        QDir(offered()).removeRecursively();
        QDir().mkpath(offered());
        manager.setup(cache.path(), server->settings);
    }
    static QString offered() { return server->root.filePath("RUIAN"); }
    static void setTime(const QString &path, const QDateTime &time, QFileDevice::FileTime kind)
    {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::ReadOnly) && file.setFileTime(time, kind)) << path.toStdString();
    }
    // The server's index is so many seconds newer than the files of its areas.
    void issue(const RuianWorld &world, int seconds)
    {
        const QDateTime time = QDateTime::currentDateTime().addDays(-20);
        world.writeIndex(offered());
        world.writeArea(offered(), 0);
        for (const QString &name : fileNames(offered(), "*"))
            setTime(offered() + '/' + name, name == ruianIndexName ? time.addSecs(seconds) : time,
                    QFileDevice::FileModificationTime);
    }
    void loadAreas()
    {
        manager.start();
        manager.waitForAreas(0);
    }

    static std::unique_ptr<SftpServer> server;
    TestUser user;
    QTemporaryDir cache;
    CUZK_RUIAN_Manager manager;
};
std::unique_ptr<SftpServer> RuianManager::server;

TEST_F(RuianManager, AreasComeFromTheServerAndStayUntilEverybodyHasReleasedThem)
{
    const RuianWorld world{.packed = true};
    issue(world, 0);
    EXPECT_FALSE(manager.checkAreas("k určení pozic na mapě"));
    EXPECT_EQ(user.heard.size(), 1);
    loadAreas();
    ASSERT_TRUE(manager.checkAreas(""));
    const CUZK_RUIAN_Manager_KU expected = world.records(0);
    const CUZK_RUIAN_Parcela &parcel = expected.parcely[3];
    EXPECT_EQ(manager.areas().FindKuAtPoint(parcel.Pos), code);

    EXPECT_EQ(manager.FindKU(code), nullptr);
    ASSERT_EQ(manager.provideKU(code, ForValuation), RuianLoaded);
    EXPECT_EQ(manager.AddKU(code), 0);
    EXPECT_EQ(manager.LoadKuFiles(code, ForMap), RuianLoaded);
    manager.ReleaseForUser(ForValuation | ForPriceData);
    const auto area = manager.FindKU(code);
    ASSERT_TRUE(area && area->loaded);
    manager.ReleaseForUser(ForMap);
    EXPECT_EQ(manager.FindKU(code), nullptr);

    // Who holds the area can still read it.
    ASSERT_EQ(area->parcely.size(), expected.parcely.size());
    EXPECT_TRUE(sameFields(area->parcely[3], parcel));
    EXPECT_TRUE(sameFields(area->stavby[3], expected.stavby[3]));
    EXPECT_TRUE(sameFields(area->ku, expected.ku));
    EXPECT_EQ(area->boundaries[1].Id2, 4u);
    EXPECT_EQ(area->FindParcelaAtPoint(parcel.Pos), &area->parcely[3]);
    EXPECT_EQ(area->FindParcelaAtPoint(parcel.Poly.outer[0]), nullptr);
    EXPECT_EQ(area->FindStavbaOnParcel(parcel.B_KN, 0), &area->stavby[3]);
    EXPECT_EQ(area->FindStavbaOnParcel(1, 0), nullptr);
    EXPECT_EQ(user.heard.size(), 1);
}

TEST_F(RuianManager, AnAreaIsFetchedAgainOnceTheServersIndexIsThreeDaysNewer)
{
    constexpr int threeDays = 259200;
    for (const int seconds : {-60, 4 * threeDays}) { // the area itself may have been unchanged for long
        issue({}, seconds);
        CUZK_RUIAN_Manager manager;
        manager.setup(cache.path(), server->settings);
        SFtpClient client;
        ASSERT_EQ(manager.ConnectAndGetIndexTime(client), 0);
        EXPECT_EQ(manager.IsKuOutdated(code), 1);
        ASSERT_EQ(manager.DownloadKuFiles(client, code), 0);
        EXPECT_EQ(manager.IsKuOutdated(code), 0);

        const QString index = offered() + '/' + ruianIndexName;
        const QDateTime issued = QFileInfo(cache.filePath(ruianFileName(code, RuianFile::Parcels))).lastModified();
        for (const int later : {threeDays - 1, threeDays}) {
            setTime(index, issued.addSecs(later), QFileDevice::FileModificationTime);
            CUZK_RUIAN_Manager next;
            next.setup(cache.path(), server->settings);
            ASSERT_EQ(next.ConnectAndGetIndexTime(client), 0);
            EXPECT_EQ(next.IsKuOutdated(code), later == threeDays);
        }

        // All files change, or none does, as while the server is being filled.
        const QString outline = ruianFileName(code, RuianFile::Outline),
                      parcels = ruianFileName(code, RuianFile::Parcels);
        ASSERT_TRUE(writeFileSafely(offered() + '/' + outline, "new"));
        EXPECT_EQ(manager.DownloadKuFiles(client, code), -1);
        ASSERT_TRUE(QFile::remove(offered() + '/' + parcels));
        EXPECT_EQ(manager.DownloadKuFiles(client, code), -1);
        manager.AddKU(code);
        EXPECT_EQ(manager.LoadKuFiles(code, ForMap), RuianLoaded);
        ASSERT_TRUE(QFile::remove(cache.filePath(outline)));
        EXPECT_EQ(manager.IsKuOutdated(code), 1);
        PurgeRuianCache(cache.path(), RuianAge::SinceLastUse, 0);
    }
    EXPECT_TRUE(QDir(cache.path()).isEmpty());
}

TEST_F(RuianManager, DamagedFilesAreToldAndFetchedAgain)
{
    const struct {
        RuianFile file;
        const char *from, *to;
    } cases[] = {
        {RuianFile::Parcels, "<Pos>POINT", "<Pos>"},
        {RuianFile::Parcels, "<Pos>", "<Poz>"}, // the document can't be read at all
        {RuianFile::Buildings, "MULTIPOLYGON(",
         "MULTIPOLYGON("
         "x"},
        {RuianFile::Outline, "MULTIPOLYGON(", "POLYGON("},
    };
    issue({}, 0);
    for (const auto &[file, from, to] : cases) {
        user.heard.clear();
        ASSERT_EQ(manager.provideKU(code, ForMap), RuianLoaded);
        manager.ReleaseAll();
        const QString path = cache.filePath(ruianFileName(code, file));
        QByteArray bytes;
        ASSERT_EQ(ReadFileBytes(path, bytes), 0);
        ASSERT_TRUE(writeFileSafely(path, bytes.replace(from, to)));
        EXPECT_EQ(manager.provideKU(code, ForMap), RuianDamaged);
        ASSERT_EQ(user.heard.size(), 1);
        EXPECT_TRUE(user.heard[0].startsWith("Soubory RUIAN pro KÚ 600016  ")) << user.heard[0].toStdString();
        EXPECT_TRUE(QDir(cache.path()).isEmpty());
    }
}

TEST_F(RuianManager, WithoutAServerDamagedFilesStayAndAreToldOnce)
{
    issue({}, 0);
    ASSERT_EQ(manager.provideKU(code, ForMap), RuianLoaded);
    const QString path = cache.filePath(ruianFileName(code, RuianFile::Parcels));
    ASSERT_TRUE(writeFileSafely(path, "<cut"));
    user.heard.clear();
    CUZK_RUIAN_Manager offline;
    offline.setup(cache.path(), {});
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(offline.provideKU(code, ForMap), RuianDamaged);
    EXPECT_TRUE(QFile::exists(path));
    ASSERT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(user.heard[0].contains("zůstávají"));
}

TEST_F(RuianManager, WithoutAServerTheProgramWorksWithWhatItHas)
{
    issue({}, 0);
    loadAreas();
    ASSERT_EQ(manager.provideKU(code, ForMap), RuianLoaded);
    SFTPConfigFile unknown = server->settings;
    unknown.SFTP_FINGERPRINT = "";
    for (const SFTPConfigFile &settings : {SFTPConfigFile(), unknown}) {
        user.heard.clear();
        CUZK_RUIAN_Manager offline;
        offline.setup(cache.path(), settings);
        offline.start();
        EXPECT_TRUE(offline.waitForAreas(0));
        EXPECT_EQ(offline.provideKU(code, ForMap), RuianLoaded);
        EXPECT_TRUE(user.heard.isEmpty());
        EXPECT_EQ(offline.provideKU(code + 1, ForMap), RuianMissing);
        EXPECT_EQ(offline.provideKU(code + 2, ForMap), RuianMissing);
        EXPECT_EQ(user.heard.size(), 1);
    }

    // Half an index, which is newer.
    ASSERT_TRUE(writeFileSafely(offered() + '/' + ruianIndexName, "<Data><KU>"));
    CUZK_RUIAN_Manager early;
    early.setup(cache.path(), server->settings);
    early.start();
    EXPECT_TRUE(early.waitForAreas(0));
    EXPECT_EQ(fileNames(cache.path(), "KU_Poly*"), QStringList(ruianIndexName));
}

TEST_F(RuianManager, AsksAServerThatGivesNothingOnlyOnceInAWhile)
{
    SftpServer stalling;
    QDir().mkpath(stalling.root.filePath("RUIAN"));
    RuianWorld().writeIndex(stalling.root.filePath("RUIAN"));
    manager.setup(cache.path(), stalling.settings);
    loadAreas();
    stalling.stall();
    stalling.passwordsSent();
    for (const quint32 area : {code, code + 1, code + 2})
        EXPECT_EQ(manager.provideKU(area, ForValuation), RuianMissing);
    EXPECT_EQ(stalling.passwordsSent(), 1);
    EXPECT_EQ(user.heard.size(), 1);
}

TEST_F(RuianManager, TellsWhyItHasNoData)
{
    issue({}, 0);
    SFTPConfigFile otherKey = server->settings, otherLogin = server->settings;
    otherKey.SFTP_FINGERPRINT = "SHA256:jiny";
    otherLogin.SFTP_LOGIN = "nikdo";
    const std::pair<SFTPConfigFile, const char *> cases[] = {
        {otherKey, "Nesouhlasí otisk serveru"},
        {otherLogin, "Chyba přihlášení na server"},
        {server->settings, "Nelze stáhnout soubor  /RUIAN/600017_"},
    };
    for (const auto &[settings, reason] : cases) {
        user.heard.clear();
        CUZK_RUIAN_Manager manager;
        manager.setup(cache.path(), settings);
        manager.start();
        const bool hasAreas = manager.waitForAreas(0);
        manager.checkAreas("k určení pozic na mapě");
        EXPECT_EQ(manager.provideKU(code + 1, ForMap), RuianMissing);
        EXPECT_EQ(manager.provideKU(code + 2, ForMap), RuianMissing);
        EXPECT_EQ(user.heard.size(), hasAreas ? 1 : 2);
        for (const QString &text : user.heard)
            EXPECT_THAT(text.toStdString(), testing::HasSubstr(reason));
    }
}

TEST_F(RuianManager, WithoutAnIndexTheWaitingEnds)
{
    ASSERT_TRUE(writeFileSafely(offered() + '/' + ruianIndexName, "x"));
    loadAreas();
    EXPECT_EQ(manager.state(), CUZK_RUIAN_Manager::NoAreas);
    EXPECT_TRUE(QDir(cache.path()).isEmpty());

    // The program ends while the index is on its way.
    ASSERT_TRUE(writeFileSafely(offered() + '/' + ruianIndexName, QByteArray(100'000'000, ' ')));
    manager.start();
    manager.StopThread();
    EXPECT_EQ(manager.state(), CUZK_RUIAN_Manager::NoAreas);
    QCoreApplication::processEvents();
    EXPECT_TRUE(user.heard.isEmpty());
}

TEST_F(RuianManager, AreasThatAreUsedGrowOldOnAnyDisk)
{
    const QString parcels = cache.filePath(ruianFileName(code, RuianFile::Parcels));
    const QDateTime before = QDateTime::currentDateTime().addDays(-20);
    for (const bool isShare : {false, true}) {
        ASSERT_TRUE(writeFileSafely(parcels, "12345"));
        setTime(parcels, before, QFileDevice::FileAccessTime);
        setTime(parcels, before, QFileDevice::FileModificationTime);
        isOnSshfs = isShare;
        markRuianAreaUsed(cache.path(), code);
        isOnSshfs = false;
        EXPECT_EQ(QFileInfo(parcels).lastModified(), before) << isShare;
        EXPECT_GT(QFileInfo(parcels).lastRead(), before.addDays(19)) << isShare;
    }
}

TEST_F(RuianManager, UnusedAreasLeaveTheCache)
{
    const QDateTime now = QDateTime::currentDateTime();
    const struct {
        int code, days;
    } areas[] = {{700001, 15}, {700002, 16}};
    for (const auto &[code, days] : areas)
        for (const RuianFile file : allRuianFiles) {
            const QString path = cache.filePath(ruianFileName(code, file));
            ASSERT_TRUE(writeFileSafely(path, "12345"));
            setTime(path, now.addDays(-days).addSecs(-60), QFileDevice::FileAccessTime);
        }
    ASSERT_TRUE(writeFileSafely(cache.filePath(ruianIndexName), "12345"));
    EXPECT_EQ(scanRuianCache(cache.path()).bytes, 45u);
    const QString running = QString(ruianArrivals) + "1", lost = QString(ruianArrivals) + "2";
    for (const QString &name : {running, lost})
        ASSERT_TRUE(QDir(cache.path()).mkdir(name));
    std::filesystem::last_write_time(cache.filePath(lost).toStdU16String(),
                                     std::filesystem::file_time_type::clock::now() - std::chrono::days(2));
    PurgeRuianCache(cache.path(), RuianAge::SinceLastUse, 15);
    EXPECT_EQ(scanRuianCache(cache.path()).areas, std::set<quint32>{700001});
    PurgeRuianCache(cache.path(), RuianAge::SinceDownload, 0);
    EXPECT_EQ(QDir(cache.path()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList({ruianIndexName, running}));
}
