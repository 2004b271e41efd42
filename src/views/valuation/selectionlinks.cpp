#include "views/valuation/selectionlinks.h"

#include "inspector/selection.h"
#include "map/layers/mapstate.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/shell/shell.h"

#include <QApplication>

// A whole sheet has no card.
static void openBesideMap(const PropertyKey &property, const LVView::Switches &switches)
{
    notices::post(Notice::PhotosChanged, {.opens = switches.photos});
    if (property.isItem() && switches.dataCard)
        notices::post(Notice::OpenDataCard, {.property = property});
}

static void showOnMap(const PropertyKey &property, int flags)
{
    notices::post(Notice::ShowOnMap, {.property = property, .flags = flags | RefreshMap});
}

void openViewsOf(const PropertyKey &property, const LVView::Switches &switches)
{
    showOnMap(property, switches.map ? CreateMap | ActivateMap : 0);
    openBesideMap(property, switches);
    if (property.isItem() && switches.solar)
        notices::post(Notice::OpenSolarView, {.property = property});
}

bool openCardOf(PropertyKey property)
{
    const LV_Item *sheet = g_Posudek.sheets->find(property);
    if (!property.isItem() || !sheet || sheet->source == SheetSource::Overview || !g_MapState.not_selecting
        || g_Posudek.metodika->DeveloperskyProjekt)
        return false;
    notices::deliverPosted(); // what the first of two clicks opens comes before it
    notices::post(Notice::OpenDataCard, {.property = property});
    return true;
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
        g_Selected.select(data.property);
        openViewsOf(data.property, properties.switches());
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
        openBesideMap(data.property, properties.switches());
    });
    notices::receive(Notice::SelectedInOverview, &shell, [&properties](const PropertyNotice &data) {
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        showOnMap(data.property, properties.switches().map ? CreateMap : 0); // behind the table
        openBesideMap(data.property, properties.switches());
    });
    notices::receive(Notice::SelectedCard, &shell, [&properties](const PropertyNotice &data) {
        if (g_Selected.property == data.property)
            return;
        g_Selected.select(data.property);
        properties.SelectRow(data.property);
        showOnMap(data.property, 0);
        notices::post(Notice::PhotosChanged);
    });
}
