#include "views/valuation/selectionlinks.h"

#include "inspector/selection.h"
#include "views/shell/shell.h"
#include "views/valuation/propertiespane.h"

#include <QApplication>

// What the switches of the property list ask for. A whole sheet has no card and no solar data.
static void followSelection(const PropertyKey &property, const LVView::Switches &switches)
{
    notices::post(Notice::PhotosChanged, {.opens = switches.photos});
    if (property.isItem() && switches.dataCard)
        notices::post(Notice::OpenDataCard, {.property = property});
}

static void showOnMap(const PropertyKey &property, bool openMap)
{
    const int flags = openMap ? CreateMap | RefreshMap | ActivateMap : RefreshMap;
    notices::post(Notice::ShowOnMap, {.property = property, .flags = flags});
}

// The views that open take the keyboard, but the user walks through the list with the arrow keys.
static void keepKeyboard(const Shell &shell, LVView &properties)
{
    const auto takeBack = [&shell, &properties] {
        const QWidget *opened = shell.documents().active();
        properties.activateWindow();
        properties.setFocus();
        if (opened && opened->window() != properties.window())
            opened->window()->raise(); // a torn-off window must not open its view behind this one
    };
    if (properties.isAncestorOf(QApplication::focusWidget()))
        QMetaObject::invokeMethod(&properties, takeBack, Qt::QueuedConnection);
}

void linkSelection(Shell &shell, LVView &properties)
{
    notices::receive(Notice::SelectedInList, &shell, [&shell, &properties](const PropertyNotice &data) {
        const LVView::Switches &switches = properties.switches();
        g_Selected.select(data.property);
        showOnMap(data.property, switches.map);
        followSelection(data.property, switches);
        if (data.property.isItem() && switches.solar)
            notices::post(Notice::OpenSolarView, {.property = data.property});
        if (!data.property.isItem())
            notices::post(Notice::OpenLegalRelations, {.property = data.property});
        keepKeyboard(shell, properties);
    });
    // The selection is given up when sheets are replaced or removed, though its row may come back.
    notices::receive(Notice::RefreshInspector, &shell, [&properties] {
        if (!g_Selected.property.isSet())
            properties.SelectRow({});
    });
    notices::receive(Notice::SelectedOnMap, &shell, [&properties](const PropertyNotice &data) {
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        followSelection(data.property, properties.switches());
    });
    notices::receive(Notice::SelectedInOverview, &shell, [&properties](const PropertyNotice &data) {
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        showOnMap(data.property, properties.switches().map);
        followSelection(data.property, properties.switches());
    });
    notices::receive(Notice::SelectedCard, &shell, [&properties](const PropertyNotice &data) {
        if (g_Selected.property == data.property)
            return;
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        showOnMap(data.property, false);
        notices::post(Notice::PhotosChanged);
    });
}
