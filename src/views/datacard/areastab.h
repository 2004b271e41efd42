// The tab with the rooms and areas of a building or a unit, their unit prices and the comparative value.
#pragma once

#include "views/datacard/cardtab.h"

class View_DKarta_Vymery : public CardTab {
public:
    View_DKarta_Vymery(const CardKey &key, QWidget *parent);

    QWidget *startingInput() const override;

private:
    DKarta_Vymery &areas() const { return part<DKarta_Vymery>(); }

    void addTable();
    void addSwitches();
    void addGuide(int id, const QString &text, const QString &file, const QString &tip);
    void addCategorySums();
    void addStoreySums();
    void addHelpTexts();

    void calculate() override;
    void showCard() override;
    void showCategorySums(bool isCompared);
    // The price of the category that the row sums up; null for the total.
    DKarta_Vymera_Cena *priceIn(const GridRow &row);
    GridColumn<> unitPriceColumn();

    Grid *table = nullptr, *categorySums = nullptr, *storeySums = nullptr;
    FormRange method, result;
};
