// Changes the access routes from the map. Each change asks the user first and tells the routes' windows afterwards.
#pragma once

#include "map/layers/highlight.h"

class PosudekData;
struct SelectedObject;

// What can be done with the selected parcel of the register. Routes are named by their ids.
class RouteEditing {
public:
    // Nothing unless a parcel is selected and the point lies in the highlighted one.
    static std::optional<RouteEditing> at(const geo::Point &point, const MapHighlight &highlight,
                                          const SelectedObject &selected, PosudekData &valuation);

    // "St. 45  zastavěná plocha a nádvoří  zbořeniště"
    QString title() const;
    // Those that go over the parcel, and the others of its area.
    std::vector<quint64> routesWithParcel() const;
    std::vector<quint64> routesWithoutParcel() const;

    void removeFrom(quint64 route);
    void addTo(quint64 route);
    void beginRoute();

private:
    RouteEditing(PosudekData &valuation, quint32 KU, CUZK_RUIAN_Parcela parcel);
    bool confirm(const QString &question, const QString &caption) const;

    PosudekData &valuation;
    quint32 KU;
    CUZK_RUIAN_Parcela parcel;
};

// "(2) cesta (Benice)"; empty when the route is gone.
QString routeCaption(PosudekData &valuation, quint64 route);

// Explains how the cut-out of a route's maps is drawn, and asks whether to begin.
bool confirmCutout(PosudekData &valuation, quint64 route);
void setCutout(PosudekData &valuation, quint64 route, const geo::Box &box);
