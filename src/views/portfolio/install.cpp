#include "views/portfolio/install.h"

#include "foundation/files.h"
#include "foundation/net/services.h"
#include "portfolio/configdb.h"
#include "views/portfolio/installimports.h"
#include "views/portfolio/installsolaroutputs.h"
#include "views/portfolio/installsolarview.h"
#include "views/shell/shell.h"

static void loadDatabaseSettings()
{
    g_ConfigDB.load(existingPath(MakeAbsolutePath("CFG/Config_ExtDB.xml")), services());
}

void installPortfolio(Shell &shell)
{
    shell.steps.starting.add(170, "databases", loadDatabaseSettings);
    installSolarView(shell);
    installImports(shell);
    installSolarOutputs(shell);
}
