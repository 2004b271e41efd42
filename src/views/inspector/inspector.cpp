#include "views/inspector/inspector.h"

#include "platform/webpage.h"
#include "toolkit/forms/shown.h"
#include "toolkit/grid/propertylist.h"
#include "valuation/open/openvaluation.h"
#include "views/inspector/pages.h"

#include <QAction>
#include <QToolBar>
#include <QVBoxLayout>

CPropertiesWnd::CPropertiesWnd(QWidget *parent)
    : QWidget(parent)
    , toolBar(new QToolBar)
    , list(new PropertyList)
{
    toolBar->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    toolBar->setIconSize({20, 20});
    addLink(MapPortal::Nahlizeni, "parcel-search", "Nahlížení", "Otevře místo v Nahlížení do katastru nemovitostí");
    addLink(MapPortal::Google, "place-on-globe", "Google", "Otevře místo v mapách Google");
    addLink(MapPortal::Seznam, "place-on-map", "Seznam", "Otevře místo v mapách Seznamu");

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(toolBar);
    layout->addWidget(list);
    setFocusProxy(list);
    showLinks();
}

// ---- links

void CPropertiesWnd::addLink(MapPortal portal, const QString &icon, const QString &text, const QString &tip)
{
    QAction *action = toolBar->addAction(look::icon(icon), text);
    connect(action, &QAction::triggered, this, [action] { platform::openWebPage(action->data().toString()); });
    links.push_back({action, portal, tip});
}

void CPropertiesWnd::showLinks()
{
    const std::optional<geo::Point> point = FindRuianPoint(shown, *g_Posudek.sheets);
    const bool isPlace = (shown.property.isSet() && shown.property.isItem()) || shown.ruianParcel;
    const QString whyNot = point
                               ? "Adresa těchto stránek není nastavená (Config_Services.xml ve společném adresáři CFG)."
                           : isPlace ? "Poloha nemovitosti není v načtených datech RUIAN."
                                     : "Nejdříve vyberte nemovitost.";
    for (const auto &[action, portal, tip] : links) {
        const QString address = point ? portalLink(portal, *point) : QString();
        action->setData(address);
        action->setEnabled(!address.isEmpty());
        action->setToolTip(tipWithReason(tipOf(tip), address.isEmpty() ? whyNot : QString()));
    }
}

// ---- pages

namespace {

struct PageOfProperty {
    PropertyList &list;
    const LV_Item &sheet;

    void operator()(const KN_Parcela_Ex *parcel) const { ShowParcela(list, *parcel, sheet); }
    void operator()(const KN_Stavba_Ex *building) const { ShowStavba(list, *building, sheet); }
    void operator()(const KN_Jednotka *unit) const { ShowUnit(list, *unit, sheet); }
    void operator()(const KN_PS *right) const { ShowBuildingRight(list, *right, sheet); }
    void operator()(const KN_Parcela_PZE *parcel) const { ShowParcelaZE(list, *parcel, sheet); }
};

} // namespace

static void addPages(PropertyList &list, const SelectedObject &selected)
{
    if (selected.property.isSet()) {
        const LV_Item *sheet = g_Posudek.sheets->find(selected.property);
        if (!sheet)
            return;
        if (!selected.property.isItem())
            return ShowSheet(list, *sheet);
        if (const auto found = g_Posudek.sheets->findProperty(selected.property))
            std::visit(PageOfProperty{list, *sheet}, found->property);
    }
    if (selected.solar)
        ShowSolar(list, *selected.solar);
    if (!selected.property.isSet() && selected.ruianArea) {
        if (selected.ruianParcel)
            ShowRuianParcel(list, selected.ruianArea, *selected.ruianParcel);
        else
            ShowRuianArea(list, selected.ruianArea);
    }
    ShowPriceGroup(list, selected.priceRecords());
    if (const KN_CenovyUdaj *paid = selected.purchaseRecord())
        ShowPurchase(list, *paid);
}

void CPropertiesWnd::ShowSelection()
{
    const bool isSame = shown.isSameAs(g_Selected);
    const bool hasNewRoof = g_Selected.solar && !(isSame && shown.solar);
    shown = g_Selected;
    const auto fill = [this] { addPages(*list, shown); };
    if (isSame)
        list->renew(fill);
    else
        list->refill(fill);
    // Who judges one roof after the other wants to see their figures, which come last.
    if (hasNewRoof)
        list->scrollToGroup(solarCaption);
    showLinks();
}
