// The tab that values a parcel by the comparative method: its remainder and up to five parts, each at its own price.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Poz_Porovnavaci : public CardTab {
public:
    View_DKarta_Poz_Porovnavaci(const CardKey &key, QWidget *parent);

private:
    using Part = DKarta_PorovnavaciP_Item;

    DKarta_PorovnavaciP &land() const { return part<DKarta_PorovnavaciP>(); }
    // Neither the remainder nor the parts of farmland, which its classes of protection decide.
    bool canDivide(const Part &part) const;

    void addTable();
    GridColumn<Part> categoryColumn();
    GridColumn<Part> priceColumn();
    void toggleLock();

    void showCard() override;
};
