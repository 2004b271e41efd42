// The overview of a valuation: a row for each valued property with all its values, and their sums. Its window, its
// workbook and the report's recapitulation show the same figures.
//
//     const Overview overview(g_Posudek, g_DKarty);
//     const std::vector<OverviewRow> rows = overview.rows();
//     for (const OverviewRow &row : rows)
//         print(row.name, row.state(future).market.value);
//     print("Celkem", overview.sumsOf(rows).state(future).market.value);
//
// Rows are copies that point at nothing, so they may outlive sheets and cards.
#pragma once

#include "analysis/overview/facts.h"
#include "analysis/overview/values.h"
#include "datacard/store/cardlists.h"

// The future state stays empty while the methodology doesn't value it, and both do for a property without a card.
struct OverviewStates {
    OverviewValues current, future;

    const OverviewValues &state(bool isFuture) const { return isFuture ? future : current; }
};

struct OverviewRow : OverviewFacts, OverviewStates {};

struct OverviewSums : OverviewStates {
    quint64 landArea = 0;
};

class Overview {
public:
    Overview(const PosudekData &valuation, const CardLists &cards);

    // Sheet by sheet, in the order of factsOfSubject().
    std::vector<OverviewRow> rows() const;
    // Takes a row's values from its cards anew.
    void FillCardValues(OverviewRow &row) const;

    // By the cards of these rows as they are now.
    OverviewSums sumsOf(const std::vector<const OverviewRow *> &rows) const;
    OverviewSums sumsOf(const std::vector<OverviewRow> &rows) const;

private:
    // Null where there are no values.
    const DKartaBase *cardOf(const PropertyKey &property, bool future) const;

    const PosudekData &valuation;
    const CardLists &cards;
};
