// The tab with the technical state, age and wear of a building. That of a unit tells of its house and of itself.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_TechStav : public CardTab {
public:
    View_DKarta_TechStav(const CardKey &key, QWidget *parent);

private:
    DKarta_TechStav &condition() const { return part<DKarta_TechStav>(); }
    bool isUnit() const { return card().GetKind() == CardKind::Unit; }

    void addState();
    void addDefects();

    void showCard() override;

    FormItem *noAge = nullptr; // tells why there is none
};
