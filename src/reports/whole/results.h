// What the whole subject is worth, as summary, recapitulation and conclusion all state it.
#pragma once

#include "chapters/conclusionvalues.h"
#include "datacard/store/cardlists.h"
#include "reports/report.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"

// One of the states that are valued.
struct ValuedState {
    bool isFuture = false;
    QString title; // "Současný stav"; empty while there is no other one
    ConclusionValues values;
};
QList<ValuedState> valuedStates(const PosudekData &valuation, const CardLists &cards);

// The result of each state with its kind of price, its date and the share.
void writeFramedResults(Report &report, const PosudekData &valuation, const CardLists &cards);
// The results beside the values of the methods.
void writeValueTable(Report &report, const QList<ValuedState> &states);

// What the head must have; the log names what it lacks.
QString valuationDate(Report &report, const PosudekHead &head);
QString writingDate(Report &report, const PosudekHead &head);
QString evidenceNumber(Report &report, const PosudekHead &head);

// The title of the control in which an opinion numbers its printed copies, and what it says in the others.
constexpr char copyNumberControl[] = "Výtisk číslo", electronicCopy[] = "Elektronické vyhotovení";
