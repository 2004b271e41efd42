#include "app/window/program.h"

#include "app/window/noticehub.h"
#include "app/window/programcommands.h"
#include "app/window/valuationcommands.h"
#include "views/valuation/inspector.h"
#include "views/valuation/propertiespane.h"

Program::Program()
    : propertyList(*new LVView)
{
    mainFrame.setPane(CMainFrame::PropertyList, &propertyList);
    addProgramCommands(mainFrame);
    valuationCommands = std::make_unique<ValuationCommands>(mainFrame, propertyList);
    auto *inspector = new CPropertiesWnd;
    mainFrame.setPane(CMainFrame::Inspector, inspector);
    connectNotices(mainFrame, propertyList, *inspector);
}

Program::~Program() = default;
