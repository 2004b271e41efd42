// The tab with the parking places and the front garden that belong to a unit, though the cadastre doesn't list them.
#pragma once

#include "views/datacard/cardtab.h"

struct AccessorySection;

class View_DKarta_Jedn_Prislusenstvi : public CardTab {
public:
    View_DKarta_Jedn_Prislusenstvi(const CardKey &key, QWidget *parent);

private:
    DKarta_Jedn_Prislusenstvi &accessories() const { return part<DKarta_Jedn_Prislusenstvi>(); }
    // As its ownership sheet has it; null without one.
    const KN_Jednotka *registeredUnit() const;

    template <class Accessory>
    void addSection(Accessory DKarta_Jedn_Prislusenstvi::*member, const AccessorySection &section);
    template <class Accessory>
    void chooseProperty(Accessory DKarta_Jedn_Prislusenstvi::*member, const AccessorySection &section);
    template <class Accessory> void showSection(const Accessory &accessory, const AccessorySection &section);
    void addHelpTexts();

    void calculate() override;
    void showCard() override;
};
