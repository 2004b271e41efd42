#include "app/window/startup.h"

#include "app/config.h"
#include "foundation/cleanup.h"
#include "foundation/folders.h"
#include "foundation/net/services.h"
#include "foundation/user.h"
#include "toolkit/frame/commandids.h"
#include "views/shell/shell.h"

#include <QFileInfo>
#include <QSettings>

static bool findFolders()
{
    folders().own = localFolder(); // settings that can't be read are logged there
    if (g_MasterCfg.Load(masterConfigPath()) != 0 || g_UserCfg.Load(userConfigPath(g_MasterCfg.cfg), g_MasterCfg) != 0)
        return false;
    publishFolders();
    return true;
}

static void runLater(Shell &shell, CommandId command)
{
    QMetaObject::invokeMethod(
        &shell, [&shell, command] { shell.commands().run(command); }, Qt::QueuedConnection);
}

static void showWithoutValuation(Shell &shell)
{
    shell.SetMode(FrameMode::NoValuation);
    shell.window().ribbon().setCurrentCategory(ID_TAB_OCENENI);
}

// Somebody who starts the program for the first time chooses where it keeps its data.
static void offerFolders(Shell &shell)
{
    if (g_MasterCfg.firstRun || g_UserCfg.newUser)
        runLater(shell, ID_UVOD_SETUP);
}

// After an update its notes are shown once.
static void showNewVersionNotes(Shell &shell)
{
    const QFileInfo notes(programData("Verze.rtf"));
    if (!notes.exists() || g_MasterCfg.firstRun)
        return;
    QSettings settings;
    const QDateTime seen = settings.value("Verze_date").toDateTime();
    settings.setValue("Verze_date", notes.lastModified());
    if (seen != notes.lastModified())
        runLater(shell, ID_UVOD_VERZE);
}

// Of the valuations only whole ones that were being copied, whose groups may lie on other disks; what is in them goes when
// they are opened.
static void removeOldLeftovers(Shell &shell)
{
    constexpr int groupsAndYears = 2;
    const auto cleanup = std::make_shared<LeftoverCleanup>();
    shell.steps.startingWork.add(150, "leftovers", [cleanup] {
        const Folders &own = folders();
        cleanup->start({{own.temp},
                        {own.data, groupsAndYears, true},
                        {own.cfg},
                        {own.user},
                        {own.exports},
                        {own.own, 0},
                        {own.kn}});
    });
    shell.steps.ending.add(180, "leftovers", [cleanup] { cleanup->stop(); });
}

bool startProgram(Shell &shell)
{
    if (!findFolders()) {
        user::error("Nastavení programu nebo jeho adresáře nelze použít.\r\n\r\nProgram bude ukončen.");
        return false;
    }
    services().load(folders().cfg, folders().own);
    shell.steps.starting.add(200, "window", [&shell] { showWithoutValuation(shell); });
    shell.steps.starting.add(300, "folders", [&shell] { offerFolders(shell); });
    shell.steps.starting.add(400, "notes", [&shell] { showNewVersionNotes(shell); });
    removeOldLeftovers(shell);
    shell.steps.starting.run();
    if (!g_MasterCfg.firstRun)
        shell.steps.startingWork.run();
    return true;
}
