// The forms in which the bank's document holds its values. Whole numbers are written as they are.
#pragma once

#include "foundation/date.h"
#include "foundation/xml.h"

namespace bank {

// Amounts, prices and rents: "1250.00". What isn't defined, such as a mean of nothing, is "0.00".
QString amount(double value);
// What the report prints in whole crowns: "1250.00".
QString crowns(double value);
// A geographic coordinate in degrees: "49.49502511".
QString degrees(double value);
// Measures: six digits without closing zeros, and whole numbers from a million on, never with an exponent: "1094.63".
QString measure(double value);
QString date(const DateDMY &date);

// These add an element only if there is something to tell.
void addUnlessZero(XmlNode node, const char *tag, quint64 value);
void addUnlessZero(XmlNode node, const char *tag, double value, QString (*form)(double));
void addIfSet(XmlNode node, const char *tag, const DateDMY &date);

// The child of that tag, which is made at its first use.
XmlNode childOf(XmlNode node, const char *tag);

} // namespace bank
