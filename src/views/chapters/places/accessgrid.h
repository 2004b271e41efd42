// The parcels of one access route with their owners and risks. A selected one stands out on the map.
#pragma once

#include "toolkit/grid/grid.h"
#include "valuation/access.h"

class PristupNem_GridCtrl : public Grid {
    Q_OBJECT

public:
    explicit PristupNem_GridCtrl(quint64 routeId, QWidget *parent = nullptr);

signals:
    void parcelsChanged(); // by the user; the route is still to be rated

private:
    std::vector<PristupParcela> &parcels();
    std::optional<PristupParcela> currentParcel();
    void OnRiskIconClick(PristupParcela &parcel);
    void OnDeleteIconClick();
    void OnSelChanged();

    const quint64 routeId;
    std::vector<PristupParcela> none; // once the route is gone
};

// The name of its icon: a grey question mark, a green tick or an orange warning.
const char *riskIcon(PristupParcela::Risk risk);

// Neither the map nor the inspector goes on showing a parcel that has left its route.
void forgetAccessParcel(const PristupParcela &parcel);
