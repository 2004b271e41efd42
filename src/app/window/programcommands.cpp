#include "app/window/programcommands.h"

#include "app/config.h"
#include "app/views/setupdialog.h"
#include "app/views/setupmapdialog.h"
#include "app/window/mainframe.h"
#include "foundation/folders.h"
#include "toolkit/frame/aboutdialog.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/systemdialog.h"

// The chosen folders hold from the next start on. Whoever chooses them for the first time must not work in others, nor go
// on when his choice couldn't be saved.
static void chooseFolders(CMainFrame &frame)
{
    const bool isNew = g_MasterCfg.firstRun || g_UserCfg.newUser;
    SetupDlg(&frame).exec();
    if (isNew)
        frame.closeUnasked();
}

void addProgramCommands(CMainFrame &frame)
{
    Commands &commands = frame.documents().commands();
    const auto showNotes = [&frame] { AboutDialog(programData("Verze.rtf"), &frame).exec(); };

    commands.on(ID_UVOD_SW, [&frame] { SystemDialog(SystemInfo::current(), &frame).exec(); });
    commands.on(ID_UVOD_VERZE, showNotes);
    commands.on(ID_APP_ABOUT, showNotes);
    commands.on(ID_UVOD_SETUP, [&frame] { chooseFolders(frame); });
    commands.on(ID_UVOD_SETUPMAP, [&frame] { SetupMapDlg(&frame).exec(); });
    commands.on(ID_UVOD_EXIT, [&frame] { frame.close(); });
}
