// A free search for properties, whose sheets can be put on the order list. It is accepted when the user goes on to that
// order.
#pragma once

#include "toolkit/grid/column.h"
#include "views/wsdp/wsdpdialog.h"
#include "wsdp/orderlists.h"

class WsdpSearchDialog : public WsdpDialog {
    Q_OBJECT
protected:
    struct Hit {
        QVariantList cells; // one a column
        WSDP_LV_Item sheet;
        bool isOfHitAbove = false; // a further sheet, told by a single text
    };

    // The controls of the query follow ...
    WsdpSearchDialog(const QString &title, WSDP_ObecKU_Dlg_Part::Mode mode, QWidget *parent);
    // ... and then all the rest.
    void addResults(std::vector<GridColumn<>> columns);

    // Asks the office, unless something is missing.
    virtual std::vector<Hit> search() = 0;

private:
    void find();
    void showHits();
    void addSelected();
    void enableButtons();

    std::vector<Hit> hits;
    Grid *grid = nullptr;
    int stateColumn = 0;
};
