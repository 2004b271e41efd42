#include "app/config.h"
#include "app/fresh_program.h"
#include "foundation/files.h"

#include <QDate>

using Config = FreshProgram;

TEST_F(Config, AFirstRunPutsEverythingBesideAProgramThatMayBeWritten)
{
    Master_Cfg master;
    ASSERT_EQ(master.Load(masterConfigPath()), 0);
    EXPECT_TRUE(master.firstRun);
    EXPECT_EQ(master.data, programFolder + "/DATA");
    const QString year = QString::number(QDate::currentDate().year());
    EXPECT_TRUE(QFile::exists(programFolder + "/DATA/OCENENI/" + year));
    EXPECT_TRUE(QFile::exists(programFolder + "/KN/LV_NA_ZKOUSKU"));
    QString description;
    EXPECT_EQ(ReadTextFile(programFolder + "/DATA/TEST/popis.txt", description), 0);
    EXPECT_EQ(description, "zkušební ocenění");

    User_Cfg own;
    ASSERT_EQ(own.Load(programFolder + "/CFG/Config_User.xml", master), 0);
    EXPECT_TRUE(own.newUser);
    EXPECT_EQ(own.ruian, programFolder + "/_RUIAN_CACHE");
    EXPECT_FALSE(QFile::exists(place.path() + "/home/MerixCORE/_USER")); // only what is chosen
}

TEST_F(Config, TwoUsersOfAComputerShareNoTemporaryFolder)
{
    Master_Cfg master;
    ASSERT_EQ(master.Load(masterConfigPath()), 0);
    const auto temporaryFolderOf = [&](const QString &name) {
        const QByteArray home = qgetenv("HOME");
        qputenv("HOME", place.filePath(name).toLocal8Bit());
        User_Cfg own;
        EXPECT_EQ(own.Load(programFolder + "/CFG/Config_User.xml", master), 0);
        qputenv("HOME", home);
        QDir().rmdir(own.temp);
        return own.temp;
    };
    EXPECT_NE(temporaryFolderOf("first-appraiser"), temporaryFolderOf("second-appraiser"));
}

TEST_F(Config, BelowProgramFilesTheUsersOwnFoldersServe)
{
    const TestProgram installed(place.path() + "/Program Files/MerixCORE");
    QDir().mkpath(platform::programFolder());
    Master_Cfg master;
    ASSERT_EQ(master.Load(masterConfigPath()), 0);
    EXPECT_EQ(master.kn, place.path() + "/home/MerixCORE/KN");
}

TEST_F(Config, AnAdministratorLeavesNothingAmongInstalledPrograms)
{
    const TestProgram installed("/usr/bin");
    EXPECT_FALSE(isProgramFolderUsable());
}

TEST_F(Config, AnOfficeSharesItsChoices)
{
    Master_Cfg written;
    written.dataChoice = OwnFolder;
    written.ownData = place.path() + "/sdílené & data";
    written.cfgChoice = ProgramFolder;
    written.ruianPreset = OwnFolder;
    written.ownRuianPreset = place.path() + "/ruian";
    ASSERT_EQ(written.Save(masterConfigPath()), 0);

    Master_Cfg master;
    ASSERT_EQ(master.Load(masterConfigPath()), 0);
    EXPECT_FALSE(master.firstRun);
    EXPECT_TRUE(QFile::exists(written.ownData + "/_DELETED"));
    User_Cfg own;
    ASSERT_EQ(own.Load(programFolder + "/CFG/Config_User.xml", master), 0);
    EXPECT_EQ(own.ruian, written.ownRuianPreset);
    EXPECT_EQ(own.map, place.path() + "/home/MerixCORE/_MAP_CACHE");
}

TEST_F(Config, WhoMayNotWriteSharedSettingsHasHisOwn)
{
    EXPECT_EQ(userConfigPath(programFolder + "/CFG"), programFolder + "/CFG/Config_User.xml");
    ASSERT_TRUE(writeFileSafely(programFolder + "/file", "")); // nobody can write into it as a folder
    EXPECT_EQ(userConfigPath(programFolder + "/file"), place.path() + "/home/MerixCORE/CFG/Config_User.xml");
}

TEST_F(Config, DamagedSharedSettingsStayAndMakeNoFolders)
{
    const QByteArray cut = "<Nemovitosti_MasterCfg>\r\n\t<CFG>1</CFG>\r\n\t<DATA>";
    ASSERT_TRUE(writeFileSafely(masterConfigPath(), cut));
    Master_Cfg master;
    EXPECT_EQ(master.Load(masterConfigPath()), -1);
    EXPECT_THAT(user.heard.join("").toStdString(), testing::HasSubstr("Config_Master.xml"));
    EXPECT_EQ(QDir(programFolder).entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList{"CFG"});
    QByteArray left;
    EXPECT_EQ(ReadFileBytes(masterConfigPath(), left), 0);
    EXPECT_EQ(left, cut);
}

TEST_F(Config, AnUnusableFolderStopsTheProgram)
{
    ASSERT_TRUE(writeFileSafely(masterConfigPath(), "<Nemovitosti_MasterCfg>\r\n\t<CFG>1</CFG>\r\n\t<DATA>2</DATA>\r\n"
                                                    "</Nemovitosti_MasterCfg>\r\n"));
    Master_Cfg master;
    EXPECT_EQ(master.Load(masterConfigPath()), -1); // an own folder without a path
    EXPECT_FALSE(user.heard.isEmpty());
}
