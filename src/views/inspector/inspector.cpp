#include "views/inspector/inspector.h"

#include "cadastre/registers/territorytables.h"
#include "toolkit/grid/propertylist.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/selection.h"

#include <QVBoxLayout>

CPropertiesWnd::CPropertiesWnd(QWidget *parent)
    : QWidget(parent)
    , list(new PropertyList)
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(list);
    setFocusProxy(list);
}

static void addSheet(PropertyList &list, const LV_Item &sheet)
{
    PropertyGroup group = list.group("List vlastnictví");
    group.add("Číslo LV", QString::number(sheet.LV_Cislo)).highlight();
    group.add("KÚ", QString("%1  %2").arg(sheet.KU_Kod).arg(KU_Table.name(sheet.KU_Kod)), "Katastrální území");
    if (sheet.Platnost.isValid())
        group.add("Platnost", sheet.Platnost.toString("d.M.yyyy HH:mm:ss"), "Platnost údajů katastru");
}

static void addProperty(PropertyList &list)
{
    static constexpr const char *captions[] = {"Parcela", "Stavba", "Jednotka", "Právo stavby", "Parcela ZE"};
    const PropertyKey &property = g_Selected.property;
    const ValuedShare share = g_Posudek.sheets->GetValuedShare(property.territory, property.id);
    PropertyGroup group = list.group(captions[int(property.kind)]);
    group.add("Nemovitost", g_Selected.itemHeading()).lines(3).highlight();
    if (!share.text.isEmpty())
        group.add("Podíl", share.text, "Oceňovaný podíl");
}

void CPropertiesWnd::ShowSelection()
{
    list->refill([this] {
        const LV_Item *sheet = g_Posudek.sheets->find(g_Selected.property);
        if (!sheet)
            return;
        if (g_Selected.property.isItem())
            addProperty(*list);
        addSheet(*list, *sheet);
    });
}
