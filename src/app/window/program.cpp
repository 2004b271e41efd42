#include "app/window/program.h"

#include "app/window/programcommands.h"
#include "views/analysis/install.h"
#include "views/analysis/land/install.h"
#include "views/analysis/overview/overviewview.h"
#include "views/cadastre/install.h"
#include "views/chapters/install.h"
#include "views/datacard/install.h"
#include "views/inspector/install.h"
#include "views/map/install.h"
#include "views/portfolio/install.h"
#include "views/pricedata/install.h"
#include "views/reports/install.h"
#include "views/server/install.h"
#include "views/valuation/install.h"
#include "views/wsdp/install.h"

Program::Program()
{
    addProgramCommands(mainFrame);
    installCadastre(shell());
    installReports(shell());
    installValuation(shell());
    installDataCards(shell());
    installChapters(shell());
    installPriceData(shell());
    installMap(shell());
    installAnalysis(shell());
    installLand(shell());
    installOverview(shell());
    installWsdp(shell());
    installInspector(shell());
    installPortfolio(shell());
    installServer(shell());
    mainFrame.restore();
}
