// What the two registers told about a card's property when the card was made.
#pragma once

#include "toolkit/grid/grid.h"

class CardTab;

// Names and values in groups, of which a few can be changed.
class FactGrid : public Grid {
protected:
    FactGrid(CardTab &tab, const GridColumn<> &values);
    // Returns the cell of the value.
    Cell &add(const QString &name, const QString &value, quint64 id = 0);

    CardTab &tab;
};

// From the cadastre, with the name that the appraiser gives a building.
class BasicDataGrid : public FactGrid {
public:
    explicit BasicDataGrid(CardTab &tab);
    void Fill();

private:
    void addHeading(const QString &kind);
    void addTerritory();
    void addBuildingUse();
    void addBuildingId();
    void addLand(bool withTerritory);
    void fillBuilding();
    void fillLand();
    void fillUnit();
    void takeName(int row);
};

// From the territorial register; the appraiser may correct the connections to sewer, gas and water.
class DKarta_RUIAN_GridCtrl : public FactGrid {
public:
    explicit DKarta_RUIAN_GridCtrl(CardTab &tab);
    void Fill();

private:
    void chooseConnection(const GridRow &row, const CellClick &where);
};
