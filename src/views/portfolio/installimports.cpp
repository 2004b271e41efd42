#include "views/portfolio/installimports.h"

#include "portfolio/solar/flags.h"
#include "toolkit/frame/commandids.h"
#include "views/portfolio/importcommands.h"
#include "views/portfolio/solarsetupview.h"
#include "views/shell/shell.h"

void installImports(Shell &shell)
{
    addSolarLoadStep();
    addImportCommands(shell);
    shell.addValuationView<SolarSetupView>(ID_FVE_SETUP, "Nastavení solár", "configure");
}
