// The tab with the value of a unit by the cost method.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Jedn_Nakladova : public CardTab {
public:
    View_DKarta_Jedn_Nakladova(const CardKey &key, QWidget *parent);

private:
    DKarta_Jedn_Nakladova &cost() const { return part<DKarta_Jedn_Nakladova>(); }

    void showCard() override;
};
