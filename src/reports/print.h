// How figures and dates stand in reports: "1 234 567,89 Kč", "12,5 %", "−5", "3. 4. 2026". The blanks within them don't
// break. In a table the unit belongs into the column's title, and the cell takes the bare figure.
#pragma once

#include "foundation/date.h"

namespace printed {

// With exactly that many decimals: whole crowns by default.
QString number(double value, int decimals = 0);
// With the decimals that it has, up to that many: quantities, percentages.
QString decimal(double value, int mostDecimals = 2);
// A price or rent of one unit: two decimals where it has any, more where it is very small.
QString unitPrice(double value);
// A coefficient: the decimals that it has, from two up to six.
QString factor(double value);
// With "+" before what is above zero.
QString withSign(const QString &figure);

// "12 m²"; an empty figure stays empty.
QString withUnit(const QString &figure, const QString &unit);
QString crowns(double value);
QString squareMetres(double value);
QString percent(double value);

// No date is an empty text.
QString date(const DateDMY &date);
// "3. 4. 2026 9:05"; midnight stands for a day without a time.
QString dateAndTime(const QDateTime &time);

// Nothing for 0, so that the row or cell of what wasn't entered stays empty: unlessZero(card.rent, crowns).
template <class Format> QString unlessZero(double value, const Format &format)
{
    return value == 0 ? QString() : format(value);
}
QString unlessZero(double value);

// A text of the program's own, which no longer breaks after "č.", "§", "LV" and one-letter prepositions, nor before a
// unit. What the user typed is printed as it is.
QString prose(const QString &text);

} // namespace printed
