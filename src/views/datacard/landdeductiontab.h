// The tab that takes land which isn't valued off the comparative value of the building that stands on it.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Poz_Odpocet : public CardTab {
public:
    View_DKarta_Poz_Odpocet(const CardKey &key, QWidget *parent);

private:
    DKarta_PozOdpocet &deduction() const { return part<DKarta_PozOdpocet>(); }

    void calculate() override;
    void showCard() override;
};
