// How the price or rent of one unit is shown. Most have two decimals; the rent of a field, at 0.0245 Kč a square metre and
// month, would lose a fifth of its value by that.
#pragma once

#include <QString>

// Two, or as many as it takes to change the price by no more than a quarter per cent.
int decimalsOfUnitPrice(double price);

// With that many decimals, or none where they are all zeros: "850", "24.40", "0.0245".
QString FormatUnitPrice(double price);
