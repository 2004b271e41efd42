// The tab that tells what a building or a unit is built of, and how far an unfinished one is.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Provedeni : public CardTab {
public:
    View_DKarta_Provedeni(const CardKey &key, QWidget *parent);
    QWidget *startingInput() const override;

private:
    using Element = DKarta_Provedeni_Konstrukce;

    DKarta_Provedeni &construction() const { return part<DKarta_Provedeni>(); }

    void addProgress();
    void addTable();
    GridColumn<Element> menuColumn(bool appends);
    void addHelpTexts();
    std::vector<Element *> rows();
    void goOnToNextElement() const;

    void copyFromOtherCard();

    void calculate() override;
    void showCard() override;

    // They stand in the table as elements of no type, each before the element with its id.
    std::array<Element, 3> captions = {{{.ID = Element::Basic, .Nazev = "Základní konstrukce"},
                                        {.ID = Element::Interior, .Nazev = "Vnitřní vybavení"},
                                        {.ID = Element::Optional, .Nazev = "Další volitelné konstrukce"}}};
    Grid *table = nullptr;
    FormRange presentPrice;
};
