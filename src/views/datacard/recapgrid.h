// One of the two panels in which a card's price recapitulation is shown: its final prices and each method's figures.
#pragma once

#include "datacard/card.h"
#include "toolkit/grid/grid.h"

class DKarta_Ceny_GridCtrl : public Grid {
public:
    enum Panel { Left, Right };
    explicit DKarta_Ceny_GridCtrl(Panel panel);

    // Shows the card's values, and hides the panel when it has none of them.
    void Fill(const DKartaBase &card, bool withLandDeduction);

private:
    GridRow &addLine(const QString &label, double value, int decimals, const QString &unit);
    void addFinalPrice(const DKartaBase &card, bool future);
    void addAdvice(const QString &text);
    void addMethod(const QString &title, const QString &label, double value, const DKarta_Ceny &ceny,
                   const QString &icon = {}, bool isDoubtful = false);
    void addBuildingCost(const DKartaBase &card);
    void addLandCost(const DKartaBase &card);
    void addComparison(const DKartaBase &card, bool withLandDeduction);
    void addIncome(const DKarta_Ceny &ceny);
    void addAccessories(const DKarta_Ceny &ceny);

    const Panel panel;
};

// The picture of what such a card values.
QString iconOfKind(CardKind kind);
