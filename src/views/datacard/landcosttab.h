// The tab with the value of land by the cost method: a parcel's, or that of a building which is part of its parcel.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Poz_Nakladova : public CardTab {
public:
    View_DKarta_Poz_Nakladova(const CardKey &key, QWidget *parent);

private:
    DKarta_NakladovaP &land() const { return part<DKarta_NakladovaP>(); }

    void OnDataChanged(int id) override;
    void showCard() override;

    FormRange method, ownPart, result;
};
