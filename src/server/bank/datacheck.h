// What a bank insists on before it takes a valuation.
#pragma once

#include <QStringList>

class CardLists;
class LoadedSheets;
class PosudekData;
struct ReportAuthor;

// A line for each valued property without a data card, and for each building and unit whose energy certificate isn't
// complete. Empty when all is well.
QString problemsForBank(const LoadedSheets &sheets, const CardLists &cards);

// What else Česká spořitelna can't do without: each with the place where it is entered.
QStringList missingForExport(const PosudekData &valuation, const ReportAuthor &author);
// The same of the author alone.
QStringList missingOfValuer(const ReportAuthor &author);
// The valued properties that its document doesn't name. They count in all sums.
struct UnnamedInExport {
    QStringList onNoSheet;  // of the office
    QStringList oldParcels; // of the simplified register, which the document doesn't know
};
UnnamedInExport unnamedInExport(const PosudekData &valuation);
