#include "foundation/unitprice.h"

#include "foundation/number.h"

#include <cmath>

int decimalsOfUnitPrice(double price)
{
    constexpr double enough = 200, noDigit = 1e-6; // half a unit of two hundred is a quarter per cent
    int decimals = 2;
    for (double units = std::abs(price) * 100; units < enough && std::abs(units - std::round(units)) > noDigit;
         units *= 10)
        ++decimals;
    return decimals;
}

QString FormatUnitPrice(double price)
{
    const QString text = FormatGroupedPrec(price, decimalsOfUnitPrice(price));
    return text.endsWith(".00") ? text.chopped(3) : text;
}
