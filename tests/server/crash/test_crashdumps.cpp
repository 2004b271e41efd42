#include "foundation/files.h"
#include "foundation/net/services.h"
#include "foundation/parallel.h"
#include "foundation/zip.h"
#include "platform/crashdump.h"
#include "server/crash/crashdumps.h"
#include "support/sftp_server.h"

#include <QCoreApplication>
#include <QDateTime>
#include <QProcess>
#include <QThreadPool>

#include <gmock/gmock.h>

#include <cerrno>
#include <csignal>
#include <latch>

using testing::ElementsAre;

namespace {

void writeToNowhere()
{
    constexpr quintptr nowhere = 16; // sanitizers would stop a write to 0 themselves
    *reinterpret_cast<volatile int *>(nowhere) = 1;
}

int fillTheStack(int depth)
{
    volatile char filling[1000];
    filling[0] = char(depth);
    return depth < 0 ? 0 : fillTheStack(depth + 1) + filling[0];
}

void giveUp()
{
    std::abort();
}

void onThreadOfPool(void (*crash)())
{
    QThreadPool::globalInstance()->start(crash);
    QThreadPool::globalInstance()->waitForDone();
}

void onAllCores(void (*crash)())
{
    constexpr int threads = 8;
    std::latch ready(threads);
    const auto work = [&](std::size_t) {
        ready.arrive_and_wait();
        crash();
    };
    inParallel(threads, work, threads);
}

// As if the program had been started by a link of this name, as the installed one is.
void startedAs(const QByteArray &name, const QString &dump)
{
    QByteArray text;
    ASSERT_EQ(ReadFileBytes(dump, text), 0);
    const QByteArray started = program_invocation_name;
    ASSERT_TRUE(text.contains(started + '('));
    ASSERT_TRUE(writeFileSafely(dump, text.replace(started + '(', name + '(')));
}

QStringList functionsIn(const QString &dump)
{
    QProcess tool;
    tool.start(QString(SOURCE_DIR) + "/tools/read-crash-dump", {dump, QCoreApplication::applicationFilePath()});
    EXPECT_TRUE(tool.waitForFinished() && tool.exitCode() == 0) << tool.readAllStandardError().toStdString();
    return QString(tool.readAllStandardOutput()).split('\n');
}

} // namespace

TEST(CrashDump, NamesTheFunctionThatCrashed)
{
    const struct {
        const char *function;
        int signal;
        void (*crash)();
    } cases[] = {
        {"writeToNowhere", SIGSEGV, [] { writeToNowhere(); }},
        {"giveUp", SIGABRT, [] { giveUp(); }},
        {"fillTheStack", SIGSEGV, [] { fillTheStack(0); }},
        {"fillTheStack", SIGSEGV, [] { onThreadOfPool([] { fillTheStack(0); }); }},
        {"writeToNowhere", SIGSEGV, [] { onAllCores(writeToNowhere); }},
    };
    const QTemporaryDir place;
    for (const auto &[function, signal, crash] : cases) {
        const QString dump = place.filePath("test_crash_reports.1.dmp");
        const auto crashWithDump = [&dump, run = crash] {
            platform::leaveCrashDump(dump, "MerixCORE 1.53.0409");
            run();
        };
        EXPECT_EXIT(crashWithDump(), testing::KilledBySignal(signal), "");
        startedAs("merixcore", dump);
        const QStringList lines = functionsIn(dump);
        EXPECT_EQ(lines.first(), "MerixCORE 1.53.0409");
        EXPECT_TRUE(lines.filter("test_crashdumps.cpp").value(0).contains(function)) << lines.join('\n').toStdString();
        QFile::remove(dump);
    }
}

TEST(CrashReport, ReachesTheServerWithWhatTheUserSays)
{
    const QTemporaryDir place;
    for (const char *name : {"MerixCORE.1.dmp", "MerixCORE.2.dmp"})
        ASSERT_TRUE(writeFileSafely(place.filePath(name), name));
    const QStringList dumps = {place.filePath("MerixCORE.1.dmp"), place.filePath("MerixCORE.2.dmp"),
                               place.filePath("deleted.dmp")};
    services().userNumber = 7;
    const QString package = place.filePath(crashPackageName(QDateTime({2024, 3, 5}, {9, 4, 3})));
    const auto names = [&package] {
        ZipReader reader;
        EXPECT_TRUE(reader.load(package));
        return reader.names();
    };
    ASSERT_TRUE(packCrashDumps(package, dumps, {}, {}));
    EXPECT_THAT(names(), ElementsAre("MerixCORE.1.dmp", "MerixCORE.2.dmp"));
    ASSERT_TRUE(packCrashDumps(package, dumps, "Při tisku.", "Debian"));
    EXPECT_THAT(names(), ElementsAre("MerixCORE.1.dmp", "MerixCORE.2.dmp", "Message.txt", "Computer.txt"));

    const SftpServer server;
    services().programServer = server.settings;
    EXPECT_EQ(UploadCrashDump(package), -2); // the folder isn't there
    QDir(server.root.path()).mkdir("CRASHDUMP");
    EXPECT_EQ(UploadCrashDump(package), 1);
    EXPECT_TRUE(FileExists(server.root.filePath("CRASHDUMP/Dump_00007_2024-03-05_09-04-03.zip")));
    services().programServer.SFTP_FINGERPRINT = {};
    EXPECT_EQ(UploadCrashDump(package), -1);
    services() = {};
}
