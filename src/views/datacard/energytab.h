// The tab with the energy performance certificate and what else banks ask about the use of energy. No price follows it.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_PENB : public CardTab {
public:
    View_DKarta_PENB(const CardKey &key, QWidget *parent);

    int roomForHelp() const override { return 1450; }

private:
    void addCertificate();
    void addBuildingFacts();
    void addEquipment();

    void showCard() override;

    FormRange certificate, excuse, solarSystem, photovoltaics;
    QString picture; // the file that is shown
};
