// The document "Odhad", in which Česká spořitelna takes over a valuation.
#pragma once

#include "valuation/reportauthor.h"

class Analyzy;
class CardLists;
class PosudekData;

// Writes it from the valuation's present figures, which the caller has recalculated. On failure an earlier document stays
// and error tells people why.
bool writeBankDocument(const PosudekData &valuation, const CardLists &cards, const Analyzy &analyses,
                       const QString &path, QString *error = nullptr, const ReportAuthor &author = {});
