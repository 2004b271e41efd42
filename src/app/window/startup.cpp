#include "app/window/startup.h"

#include "app/config.h"
#include "app/window/mainframe.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/net/services.h"
#include "foundation/user.h"
#include "valuation/banks.h"
#include "valuation/experts.h"
#include "valuation/open/deeds.h"

#include <QFileInfo>
#include <QSettings>

static bool findFolders()
{
    if (g_MasterCfg.Load(masterConfigPath()) != 0 || g_UserCfg.Load(userConfigPath(g_MasterCfg.cfg), g_MasterCfg) != 0)
        return false;
    g_MapCfg.Load(MakeAbsolutePath("CFG/Config_Map.xml"));
    publishFolders();
    return true;
}

template <class Settings> static void loadSettings(Settings &settings, const QString &path)
{
    loadOwnFile(settings, path);
    settings.path = path;
}

static void loadOfficeSettings(CMainFrame &)
{
    services().load(folders().cfg, localFolder());
    loadSettings(g_ZPCfg, folders().user + "/Config_ZP.xml");
    loadSettings(g_BankyCfg, folders().cfg + "/Config_Banky.xml");
}

static void findDeedStores(CMainFrame &)
{
    g_Listiny = ListinyStore(folders().kn + "/LISTINY", "KN\\LISTINY");
    g_ListinyNaZkousku = ListinyStore(folders().kn + "/LISTINY_NA_ZKOUSKU", "KN\\LISTINY_NA_ZKOUSKU");
}

static void showWithoutValuation(CMainFrame &frame)
{
    frame.SetMode(FrameMode::NoValuation);
    frame.UpdateTitle();
    frame.ribbon().setCurrentCategory(1001);
}

// Somebody who starts the program for the first time chooses where it keeps its data.
static void offerFolders(CMainFrame &frame)
{
    if (g_MasterCfg.firstRun || g_UserCfg.newUser)
        QMetaObject::invokeMethod(
            &frame, [&frame] { frame.commands().run(33020); }, Qt::QueuedConnection);
}

// After an update its notes are shown once.
static void showNewVersionNotes(CMainFrame &frame)
{
    const QFileInfo notes(programData("Verze.rtf"));
    if (!notes.exists() || g_MasterCfg.firstRun)
        return;
    QSettings settings;
    const QDateTime seen = settings.value("Verze_date").toDateTime();
    settings.setValue("Verze_date", notes.lastModified());
    if (seen != notes.lastModified())
        QMetaObject::invokeMethod(
            &frame, [&frame] { frame.commands().run(33012); }, Qt::QueuedConnection);
}

// The outlines of the country's areas come in the background. Whoever has yet to choose the folders waits for them.
static void startRegister(CMainFrame &)
{
    if (g_MasterCfg.firstRun)
        return;
    g_RuianManager.setup(folders().ruianCache, services().dataServer);
    g_RuianManager.start();
}

static void endRegister()
{
    g_RuianManager.ReleaseAll();
    g_RuianManager.StopThread();
}

Steps<CMainFrame &> &startSteps()
{
    static Steps<CMainFrame &> steps = [] {
        Steps<CMainFrame &> own;
        own.add(100, "settings", loadOfficeSettings);
        own.add(200, "window", showWithoutValuation);
        own.add(300, "folders", offerFolders);
        own.add(400, "notes", showNewVersionNotes);
        own.add(500, "register", startRegister);
        own.add(600, "deeds", findDeedStores);
        return own;
    }();
    return steps;
}

Steps<> &endSteps()
{
    static Steps<> steps = [] {
        Steps<> own;
        own.add(100, "register", endRegister);
        return own;
    }();
    return steps;
}

bool startProgram(CMainFrame &frame)
{
    if (!findFolders()) {
        user::error("Nastavení programu nebo jeho adresáře nelze použít.\r\n\r\nProgram bude ukončen.");
        return false;
    }
    startSteps().run(frame);
    return true;
}
