// What a bank insists on before it takes a valuation.
#pragma once

#include <QString>

class CardLists;
class LoadedSheets;

// A line for each valued property without a data card, and for each building and unit whose energy certificate isn't
// complete. Empty when all is well.
QString problemsForBank(const LoadedSheets &sheets, const CardLists &cards);
