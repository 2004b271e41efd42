#include "views/pricedata/pricetabs.h"

#include "pricedata/loaded.h"
#include "views/pricedata/browsingview.h"
#include "views/pricedata/selectionview.h"

View_CU_Tabs::View_CU_Tabs(const CommandHandlers &program, QWidget *parent)
    : TabView(parent)
{
    addPage(Selection, " Výběr obcí a KÚ ", "view-filter", [this, &program] {
        auto *selection = new View_CenoveUdajeSel(program);
        connect(selection, &View_CenoveUdajeSel::loaded, this, [this] { showPage(Browsing); });
        return selection;
    });
    addPage(Browsing, " Prohlížení cenových údajů ", "table", [] { return new View_CenoveUdajeShow; });
    if (!g_CenoveUdaje.records.empty())
        showPage(Browsing);
}

void View_CU_Tabs::refresh()
{
    if (auto *selection = qobject_cast<View_CenoveUdajeSel *>(view(Selection)))
        selection->refresh();
}
