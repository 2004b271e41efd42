#include "app/config.h"
#include "app/fresh_program.h"
#include "app/views/setupdialog.h"
#include "foundation/files.h"
#include "platform/account.h"
#include "support/controls.h"

#include <sys/stat.h>

using testing::ElementsAre;

namespace {

class Setup : public FreshProgram {
protected:
    Setup()
    {
        g_MasterCfg = {};
        g_UserCfg = {};
        EXPECT_EQ(g_MasterCfg.Load(masterConfigPath()), 0);
        EXPECT_EQ(g_UserCfg.Load(userConfigPath(g_MasterCfg.cfg), g_MasterCfg), 0);
    }
};

} // namespace

TEST_F(Setup, AFirstRunIsLeftOnlyBySaving)
{
    SetupDlg dialog;
    dialog.show();
    press(dialog, "Zpět");
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_THAT(user.heard, ElementsAre("První nastavení programu potvrďte uložením změn."));

    user.willAnswer({user::Answer::Yes});
    press(dialog, "DATA - adresář pro ocenění: LocalApplicationData"); // DATA in the user's own folder
    press(dialog, "Uložit změny");
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    Master_Cfg saved;
    saved.Load(masterConfigPath());
    EXPECT_EQ(saved.dataChoice, LocalFolder);
    EXPECT_EQ(saved.knChoice, ProgramFolder);
    EXPECT_EQ(g_MasterCfg.data, programFolder + "/DATA") << "the running program goes on with its folders";
}

TEST_F(Setup, WhoHasMovedHisDataChoosesAgain)
{
    ASSERT_EQ(g_MasterCfg.Save(masterConfigPath()), 0);
    const QString kn = g_MasterCfg.kn;
    ASSERT_TRUE(QDir(kn).removeRecursively() && QDir().mkdir(kn));
    const auto start = [] { return g_MasterCfg.Load(masterConfigPath()); };
    EXPECT_EQ(start(), -1);
    {
        SetupDlg dialog(nullptr, SetupDlg::FoldersAway);
        dialog.show();
        press(dialog, "Zpět");
        EXPECT_FALSE(dialog.isVisible());
    }
    EXPECT_EQ(start(), -1) << "nothing was saved";
    user.heard.clear();
    user.willAnswer({user::Answer::Yes});
    SetupDlg dialog(nullptr, SetupDlg::FoldersAway);
    dialog.show();
    press(dialog, "Uložit změny");
    EXPECT_THAT(user.heard.value(0).toStdString(), testing::HasSubstr(kn.toStdString()));
    EXPECT_EQ(start(), 0);
    EXPECT_TRUE(FileExists(kn + "/LV"));
    ASSERT_TRUE(QDir(kn).removeRecursively());
    EXPECT_EQ(start(), -1) << "it is used again";
}

TEST_F(Setup, AnAdministratorSetsNothingForOthersUnasked)
{
    if (!platform::isAdministrator())
        GTEST_SKIP() << "needs an administrator";
    const auto save = [&](const char *pressed = nullptr) {
        SetupDlg dialog;
        dialog.show();
        if (pressed)
            press(dialog, pressed);
        user.willAnswer({user::Answer::Yes});
        press(dialog, "Uložit změny");
        EXPECT_EQ(dialog.result(), QDialog::Accepted);
        return fileNames(programFolder + "/CFG", "*");
    };
    const char *forAll = "Adresáře CFG, DATA a KN jsou takto nastavené všem uživatelům počítače";
    EXPECT_THAT(save(), testing::IsEmpty());
    const mode_t before = umask(077); // a careful administrator
    EXPECT_THAT(save(forAll), ElementsAre("Config_Master.xml"));
    umask(before);
    EXPECT_TRUE(QFile::permissions(sharedMasterConfigPath()) & QFile::ReadOther);
    EXPECT_THAT(save(), ElementsAre("Config_Master.xml"));
    EXPECT_THAT(save(forAll), testing::IsEmpty()) << "everybody has his own again";
    EXPECT_EQ(masterConfigPath(), ownMasterConfigPath());
}

TEST_F(Setup, APickedFolderIsTheChoice)
{
    SetupDlg dialog;
    dialog.show();
    const QTemporaryDir own;
    const auto pick = [&](const ControlName &button, const char *answer) {
        inNextDialog([&own, answer](QWidget &folders) {
            folders.findChild<QLineEdit *>("fileNameEdit")->setText(own.path());
            QMetaObject::invokeMethod(&folders, answer);
        });
        press(dialog, button);
    };
    pick("DATA - adresář pro ocenění: Vybrat", "accept");
    pick("KN - stahovaná data z katastru nemovitostí: Vybrat", "reject");
    pick("_MAP_CACHE - Dočasné úložiště map: Vybrat", "accept");
    user.willAnswer({user::Answer::Yes});
    press(dialog, "Uložit změny");
    Master_Cfg saved;
    saved.Load(masterConfigPath());
    EXPECT_EQ(saved.dataChoice, OwnFolder);
    EXPECT_EQ(saved.ownData, own.path());
    EXPECT_EQ(saved.knChoice, ProgramFolder);
    EXPECT_EQ(g_UserCfg.mapChoice, OwnFolder);
}

TEST_F(Setup, AnOwnFolderMustExist)
{
    SetupDlg dialog;
    dialog.show();
    press(dialog, "DATA - adresář pro ocenění: vlastní adresář");
    press(dialog, "Uložit změny");
    EXPECT_THAT(user.heard, ElementsAre("Je nutné vybrat existující vlastní adresář DATA!"));
    EXPECT_TRUE(dialog.isVisible());
    EXPECT_FALSE(QFile::exists(masterConfigPath()));
}

TEST_F(Setup, WithoutTheRightToWriteOnlyTheUsersFoldersChange)
{
    g_MasterCfg.firstRun = g_UserCfg.newUser = false;
    QDir().mkpath(masterConfigPath()); // a folder in the place of the file can't be written by anybody
    SetupDlg dialog;
    dialog.show();
    EXPECT_FALSE(isEnabled(dialog, "DATA - adresář pro ocenění: LocalApplicationData"));
    EXPECT_TRUE(isShown(dialog, "DATA - adresář pro ocenění: Otevřít adresář: adresář programu"));
    EXPECT_FALSE(isShown(dialog, "DATA - adresář pro ocenění: Otevřít adresář: LocalApplicationData"));
    press(dialog, "_MAP_CACHE - Dočasné úložiště map: LocalApplicationData");
    user.willAnswer({user::Answer::Yes});
    press(dialog, "Uložit změny");
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    User_Cfg saved;
    saved.Load(userConfigPath(g_MasterCfg.cfg), g_MasterCfg);
    EXPECT_EQ(saved.mapChoice, LocalFolder);
}
