#include "map/layers/routeediting.h"

#include "chapters/access.h"
#include "foundation/notices.h"
#include "foundation/user.h"
#include "inspector/selection.h"
#include "valuation/access.h"
#include "valuation/open/openvaluation.h"

template <class Change> static void changeRoute(PosudekData &valuation, quint64 id, Change change)
{
    Pristup *route = valuation.pristupy->find(id);
    if (!route)
        return;
    change(*route);
    followSheets(*valuation.pristupy, *valuation.sheets);
    valuation.pristupy->changed = true;
    notices::post(Notice::AccessRoutesChanged);
    notices::post(Notice::MapChanged);
}

QString routeCaption(PosudekData &valuation, quint64 id)
{
    const Pristup *route = valuation.pristupy->find(id);
    return route ? route->FormatCaption(valuation.pristupy->numberOf(id)) : QString();
}

// ---- parcels

RouteEditing::RouteEditing(PosudekData &valuation, quint32 KU, CUZK_RUIAN_Parcela parcel)
    : valuation(valuation)
    , KU(KU)
    , parcel(std::move(parcel))
{
}

std::optional<RouteEditing> RouteEditing::at(const geo::Point &point, const MapHighlight &highlight,
                                             const SelectedObject &selected, PosudekData &valuation)
{
    if (!valuation.isOpen() || !selected.ruianParcel || !highlight.isHighlightedObject(*selected.ruianParcel)
        || !within(point, selected.ruianParcel->Poly))
        return {};
    return RouteEditing(valuation, selected.ruianArea, *selected.ruianParcel);
}

QString RouteEditing::title() const
{
    return parcelLine(parcel);
}

std::vector<quint64> RouteEditing::routesWithParcel() const
{
    std::vector<quint64> ids;
    for (const Pristup &route : valuation.pristupy->list)
        if (hasParcel(route, parcel.Id))
            ids.push_back(route.id);
    return ids;
}

std::vector<quint64> RouteEditing::routesWithoutParcel() const
{
    std::vector<quint64> ids;
    for (const Pristup &route : valuation.pristupy->list)
        if (!hasParcel(route, parcel.Id) && (route.KU1 == KU || route.KU2 == KU))
            ids.push_back(route.id);
    return ids;
}

bool RouteEditing::confirm(const QString &question, const QString &caption) const
{
    return user::confirm(question + " ?\r\n\r\n" + title(), caption);
}

void RouteEditing::removeFrom(quint64 id)
{
    if (confirm("Vyřadit parcelu z přístupu:   " + routeCaption(valuation, id), "Vyřadit z přístupu"))
        changeRoute(valuation, id, [this](Pristup &route) { removeParcel(route, parcel.Id); });
}

void RouteEditing::addTo(quint64 id)
{
    if (confirm("Přidat parcelu do přístupu:   " + routeCaption(valuation, id), "Přidat do přístupu"))
        changeRoute(valuation, id, [this](Pristup &route) { addParcel(route, parcel, KU); });
}

void RouteEditing::beginRoute()
{
    if (!confirm("Založit nový přístup a přidat do něj parcelu", "Založit přístup"))
        return;
    const quint64 id = addRoute(*valuation.pristupy, *valuation.sheets, KU).id;
    changeRoute(valuation, id, [this](Pristup &route) { addParcel(route, parcel, KU); });
    notices::post(Notice::OpenAccessRoute, {.id = id});
}

// ---- the cut-out

bool confirmCutout(PosudekData &valuation, quint64 id)
{
    return user::confirm(
        "Nastavit výřez mapy pro přístup ?\r\n\r\n" + routeCaption(valuation, id)
            + "\r\n\r\nZvětšení mapy a posun je nutné si nastavit předem.\r\n"
              "Při kreslení nejde mapou posouvat ani měnit měřítko.\r\n\r\n"
              "Postup kreslení:\r\nKlikněte levým tlačítkem myši na první a pak na druhý roh obdélníku výběru.",
        "Výřez mapy přístupu");
}

void setCutout(PosudekData &valuation, quint64 id, const geo::Box &box)
{
    changeRoute(valuation, id, [&box](Pristup &route) {
        route.is_user_box = 1;
        route.user_box = box;
    });
}
