// The figures that the overview shows for one state of one property, or of many together. Prices are those of the
// valued share and rounded by the methodology; unit prices, areas and the details of income are those of the whole.
#pragma once

#include "analysis/overview/signs.h"
#include "datacard/card.h"

struct OverviewFigure {
    double value = 0;
    bool isNeeded = false; // its method applies, so 0 is something still to be filled in
    OverviewSign sign = OverviewSign::None;
    bool isDoubtful = false; // the card tells why, see datacard/progress.h

    bool isMissing() const { return isNeeded && value == 0; }
    bool operator==(const OverviewFigure &) const = default;
};

// What a card's methods don't give stays 0.
struct OverviewValues {
    OverviewFigure market; // the result
    OverviewFigure cost;   // buildingCost and landCost, which are rounded apart

    OverviewFigure buildingCost, reproduction, builtUpArea, enclosedSpace, pricePerM3, costArea, pricePerM2, wear;
    OverviewFigure landCost, landPrice;
    OverviewFigure comparative, comparativeArea, comparativePrice;
    OverviewFigure income, incomeArea, grossIncome, occupancy, expenses, capitalisation;

    bool operator==(const OverviewValues &) const = default;
};

// Of the card that speaks for the state, see cardOfState().
OverviewValues valuesOfCard(const DKartaBase &card, bool future, quint32 zaokrouhlovani);
// Of what DKarta_Ceny::AddToSum has added up. Prices are rounded once, so they needn't be the sums of the cards' ones.
// It has no costArea: the sum mixes square metres with cubic ones.
OverviewValues valuesOfSum(const DKarta_Ceny &sum, quint32 zaokrouhlovani);
