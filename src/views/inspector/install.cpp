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
    for (const Notice notice : {Notice::ValuesChanged, Notice::CardsChanged, Notice::PropertyListChanged,
                                Notice::PriceRecordsReplaced, Notice::AnalysesChanged})
        notices::receive(notice, inspector, [refresher](const NoticeData &) { refresher->request(); });
    notices::receive(Notice::RefreshInspector, inspector, [&shell, inspector, refresher](const NoticeData &) {
        refresher->request();
        shell.showPane(*inspector);
    });
}
