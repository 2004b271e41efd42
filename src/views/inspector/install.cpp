#include "views/inspector/install.h"

#include "toolkit/frame/refresher.h"
#include "views/inspector/inspector.h"
#include "views/shell/shell.h"

void installInspector(Shell &shell)
{
    auto *inspector = new CPropertiesWnd;
    shell.addPane("Inspector", "Nemovitost", Qt::RightDockWidgetArea, inspector);

    auto *refresher = new Refresher(*inspector, [inspector] { inspector->ShowSelection(); });
    // Each loading of the sheets ends with new cards.
    notices::receive({Notice::ValuesChanged, Notice::CardsChanged, Notice::PropertyListChanged,
                      Notice::PriceRecordsReplaced, Notice::AnalysesChanged},
                     inspector, [refresher] { refresher->request(); });
    notices::receive(Notice::RefreshInspector, inspector, [&shell, inspector, refresher] {
        refresher->request();
        shell.showPane(*inspector);
    });
}
