#include "views/pricedata/install.h"

#include "inspector/selection.h"
#include "pricedata/loaded.h"
#include "pricedata/processing.h"
#include "toolkit/frame/commandids.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/titleprices.h"
#include "views/pricedata/pricetabs.h"
#include "views/shell/shell.h"

static void refreshView(Documents &documents)
{
    documents.refresh(documents.find(View_CU_Tabs::kind));
}

void installPriceData(Shell &shell)
{
    Documents &documents = shell.documents();
    documents.add(
        {.name = View_CU_Tabs::kind, .title = "Cenové údaje", .icon = "price", .create = [&shell](const QString &) {
             return new View_CU_Tabs(shell.commands());
         }});
    shell.addViewCommand(ID_WSDP_CUDAJE, View_CU_Tabs::kind, {});
    shell.commands().on(ID_WSDP_CU_PROC, [&documents] {
        if (askAndProcessPriceArchives())
            refreshView(documents);
    });
    QObject::connect(&shell, &Shell::modeChanged, &shell, [&documents] { refreshView(documents); });

    notices::receive(Notice::PriceRecordsReplaced, &shell, [] { g_Selected.prices = {}; });
    addTitlePriceSteps();
    valuationSteps().closing.add(260, "price data", [](PosudekData &) { ResetPriceDataSelection(); });
}
