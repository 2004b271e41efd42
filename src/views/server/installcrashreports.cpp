#include "views/server/installcrashreports.h"

#include "server/crash/crashdumps.h"
#include "views/server/crashreportdialog.h"
#include "views/shell/shell.h"

static void offerCrashReports(Shell &shell)
{
    if (const QStringList dumps = findCrashDumps(); !dumps.isEmpty())
        MiniDumpDlg(dumps, &shell.window()).exec();
}

void installCrashReports(Shell &shell)
{
    shell.steps.starting.add(300, "crash reports", [&shell] { offerCrashReports(shell); });
}
