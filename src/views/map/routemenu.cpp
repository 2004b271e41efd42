#include "views/map/routemenu.h"

#include "inspector/selection.h"
#include "map/layers/mapstate.h"
#include "map/layers/routeediting.h"
#include "toolkit/forms/menu.h"
#include "valuation/open/openvaluation.h"

void showRouteMenu(const geo::Point &point, const QPoint &place)
{
    std::optional<RouteEditing> editing = RouteEditing::at(point, g_MapState, g_Selected, g_Posudek);
    if (!editing)
        return;
    constexpr qint64 newRoute = -1; // the others are chosen by their ids
    ChoiceMenu menu;
    const auto offer = [&menu](const std::vector<quint64> &routes, const char *text, const char *icon) {
        for (const quint64 route : routes)
            menu.add(qint64(route), text + routeCaption(g_Posudek, route), icon);
        if (!routes.empty())
            menu.line();
    };
    const std::vector<quint64> withParcel = editing->routesWithParcel();
    menu.heading(editing->title()).line();
    offer(withParcel, "Vyřadit z přístupu:   ", "list-remove");
    offer(editing->routesWithoutParcel(), "Přidat do přístupu:   ", "list-add");
    menu.add(newRoute, "Založit nový přístup", "access");

    const std::optional<qint64> choice = menu.choose(place);
    if (!choice)
        return;
    if (*choice == newRoute)
        editing->beginRoute();
    else if (std::ranges::count(withParcel, quint64(*choice)) > 0)
        editing->removeFrom(quint64(*choice));
    else
        editing->addTo(quint64(*choice));
}
