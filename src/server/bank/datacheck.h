// What a bank insists on before it takes a valuation.
#pragma once

#include <QStringList>

class CardLists;
class LoadedSheets;
class PosudekData;

// A line for each valued property without a data card, and for each building and unit whose energy certificate isn't
// complete. Empty when all is well.
QString problemsForBank(const LoadedSheets &sheets, const CardLists &cards);

// What else Česká spořitelna can't do without: each with the place where it is entered.
QStringList missingForExport(const PosudekData &valuation);
// The valued properties that its document doesn't name, since they are on none of the office's ownership sheets. They
// count in all sums.
QStringList unnamedInExport(const PosudekData &valuation);
