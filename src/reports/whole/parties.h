// How a report names itself and the people behind it.
#pragma once

#include "valuation/experts.h"
#include "valuation/head.h"

// "Ocenění nemovitých věcí č. 148-12/2026", "Znalecký posudek 048213/2026"
QString reportName(const PosudekHead &head);
// "148-12/2026", without what is 0; the year alone is no number.
QString reportNumber(const PosudekBase &head);
QString purposeOf(const PosudekHead &head);

// Who signs: the program's user or, for an opinion, the expert whom a firm's settings name.
const AresSubjekt &authorOf(const PosudekHead &head);
// What the log calls him when he has no name, with the place where he gets one.
QString missingAuthor(const PosudekHead &head);
// The other experts who sign an opinion with its author: those who are named as its processors.
QStringList fellowExperts(const PosudekHead &head, const std::vector<ZP_Osoby> &persons);

// "Ing. Jan Novák, Ph.D."
QString personName(const QString &titlesBefore, const QString &first, const QString &last, const QString &titlesAfter);
// Company and person on a line each.
QString partyName(const AresSubjekt &party);
// The same with address and numbers; empty when it has no name.
QString partyText(const AresSubjekt &party);
