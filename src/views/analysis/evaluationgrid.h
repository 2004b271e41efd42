// The table of an evaluation: a row for each category that is used, with its counts, statistics, price and text. It only
// selects.
#pragma once

#include "toolkit/grid/grid.h"
#include "valuation/comparables.h"

class AnalyzaVyhodnoceni_GridCtrl : public Grid {
public:
    AnalyzaVyhodnoceni_GridCtrl(AnalyzaVyhodnoceni &evaluation);

    // Null when none is.
    AnalyzaVyhodnoceniItem *selected() const;

private:
    AnalyzaVyhodnoceni &evaluation;
};

// The offers, and after the plus the sales if there are any.
QString comparableCounts(const AnalyzaVyhodnoceniItem &item, const QString &plus);
// The name of the icon that tells whether the category's maps are printed.
QString printModeIcon(const AnalyzaVyhodnoceniItem &item);
