#include "foundation/cleanup.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/zip.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QTemporaryDir>
#include <QThread>

#include <gmock/gmock.h>

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using testing::ElementsAre;

// It may lie anywhere, such as on a stick, so the program notes where to look.
TEST(Leftovers, OfAKilledArchiveGoWithTheNextStart)
{
    QTemporaryDir own, chosen;
    folders().own = own.path();
    const QString archive = chosen.filePath("a.zip"), file = own.filePath("photo.jpg");
    ASSERT_TRUE(writeFileSafely(file, QByteArray(100'000, 'x')));
    const pid_t writer = fork();
    if (writer == 0) {
        const rlimit small{1000, 1000};
        setrlimit(RLIMIT_FSIZE, &small); // whoever writes more is killed
        std::signal(SIGXFSZ, SIG_DFL);
        packFiles(archive, {{"photo.jpg", file}});
        _exit(0);
    }
    int state = 0;
    waitpid(writer, &state, 0);
    EXPECT_TRUE(WIFSIGNALED(state));
    EXPECT_THAT(fileNames(chosen.path(), "*"),
                ElementsAre(testing::Property(&QString::toStdString, testing::StartsWith("~"))));
    LeftoverCleanup cleanup;
    cleanup.start({});
    for (const QDeadlineTimer end(10'000); !QDir(chosen.path()).isEmpty() && !end.hasExpired();)
        QThread::msleep(1);
    cleanup.stop();
    EXPECT_TRUE(packFiles(archive, {{"photo.jpg", file}}));
    EXPECT_THAT(fileNames(chosen.path(), "*"), ElementsAre("a.zip"));
    folders() = {};
}
