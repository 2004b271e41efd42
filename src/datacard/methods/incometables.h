// What helps to judge an income value: the proportions of its sources, and how it depends on the rate.
#pragma once

#include "datacard/methods/income.h"

// The proportions of a row in the table of categories, in per cent; 0 of nothing.
struct IncomeRatios {
    double leasedArea = 0, unleasedArea = 0; // within the row
    double leasedIncome = 0, unleasedIncome = 0;
    double ofAllArea = 0, ofAllIncome = 0; // the total has none
};
IncomeRatios ratiosOf(const DKarta_VynosSumK_Item &row, const DKarta_VynosSumK_Item &total);

// Whether what is leased and unleased adds up to the card's rooms and areas.
bool matchesLayout(const DKarta_VynosSumK_Item &row);

// "1 250.0 m2", and "    3 ks" where there are pieces.
QString FormatAreaPieces(double area, quint32 pieces);

// "Vybraný nájem: 200.00 Kč/m2/měsíc,  10 000 Kč/měsíc,  120 000 Kč/rok"
QString FormatRent(const DKarta_VynosPronajate &lease);

struct SensitivityRow {
    double rate = 0;
    std::optional<double> value; // none at a rate of 0 and below
};
// The income value at seven rates a quarter of a point apart, with its own in the middle. Empty without a rate.
std::vector<SensitivityRow> sensitivityOf(const DKarta_Vynosova &income);
