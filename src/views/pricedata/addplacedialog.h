// Finds a municipality or a territory by its name or code, and adds it to the selection of price data. It is accepted
// once something has been added.
#pragma once

#include "toolkit/forms/dialog.h"

class TerritoryTree;
class WSDP_ObecKU_Dlg_Part;

class AddPlaceDialog : public MyDialog {
public:
    AddPlaceDialog(TerritoryTree &tree, QWidget *parent);

    // The code of the municipality that was found.
    quint32 municipality() const;

private:
    void enableButtons();

    WSDP_ObecKU_Dlg_Part *picker;
};
