#include "app/window/programcommands.h"

#include "app/config.h"
#include "app/views/setupdlg.h"
#include "app/views/setupmapdlg.h"
#include "app/window/mainframe.h"
#include "foundation/folders.h"
#include "toolkit/frame/aboutdialog.h"
#include "toolkit/frame/documents.h"
#include "toolkit/frame/systemdialog.h"

// The chosen folders hold from the next start on. Whoever chooses them for the first time must not work in others.
static void chooseFolders(CMainFrame &frame)
{
    const bool isNew = g_MasterCfg.firstRun || g_UserCfg.newUser;
    if (SetupDlg(&frame).exec() == QDialog::Accepted && isNew)
        frame.closeUnasked();
}

void addProgramCommands(CMainFrame &frame)
{
    Commands &commands = frame.documents().commands();
    const auto showNotes = [&frame] { AboutDialog(programData("Verze.rtf"), &frame).exec(); };

    commands.on(33010, [&frame] { SystemDialog(SystemInfo::current(), &frame).exec(); });
    commands.on(33012, showNotes);
    commands.on(57664, showNotes);
    commands.on(33020, [&frame] { chooseFolders(frame); });
    commands.on(33021, [&frame] { SetupMapDlg({}, &frame).exec(); });
    commands.on(33090, [&frame] { frame.close(); });
}
