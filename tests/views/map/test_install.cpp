#include "foundation/files.h"
#include "map/tiles/tilecache.h"
#include "support/test_frame.h"
#include "support/test_program.h"
#include "views/map/install.h"

#include <QTemporaryDir>
#include <QTest>

#include <gmock/gmock.h>

TEST(InstallMap, TheStartReadsTheValiditiesAndCleansTheCache)
{
    const QTemporaryDir place;
    const TestProgram program(place.path());
    folders().mapCache = place.path();
    const QString leftover = place.filePath("OSM/1_1.png.tmp");
    for (const char *name : {"CFG", "OSM"})
        CreateFolderPath(place.filePath(name));
    QFile half(leftover);
    ASSERT_TRUE(half.open(QIODevice::WriteOnly)
                && half.setFileTime(QDateTime::currentDateTime().addDays(-1), QFile::FileModificationTime));
    half.close();
    writeFileSafely(place.filePath("CFG/Config_Map.xml"),
                    "<Nemovitosti_MapCfg>\r\n\t<DAYS_1_OSM>7</DAYS_1_OSM>\r\n</Nemovitosti_MapCfg>\r\n");

    TestFrame window;
    installMap(window.shell);
    window.shell.steps.starting.run();
    EXPECT_EQ(g_MapCfg.osm, 7u);
    window.shell.steps.startingWork.run();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !FileExists(leftover); }, 120'000));
    window.shell.steps.ending.run();
    folders() = {};
}
