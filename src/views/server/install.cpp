#include "views/server/install.h"

#include "views/server/installbanks.h"
#include "views/server/installcrashreports.h"
#include "views/server/installsending.h"
#include "views/server/installupdates.h"

void installServer(Shell &shell)
{
    installBanks(shell);
    installSending(shell);
    installUpdates(shell);
    installCrashReports(shell);
}
