// No price changes without being told: what a load finds in the cards' files is compared with what it makes of them.
//
//     const FormerPrices former(cards, metodika, sheets.list); // right after the files were read
//     ...
//     run.tell(former.changesTo(g_DKarty, valuation));
#pragma once

#include "datacard/store/cardlists.h"

class PosudekData;
struct PosudekLV;

class FormerPrices {
public:
    FormerPrices() = default;
    // The final prices of the valued shares in both states.
    FormerPrices(const CardLists &cards, const PosudekMetodika &metodika, const PosudekLV &list);

    // A line for each valued property that is now shown with another price, below a heading; nothing without any. A
    // property whose card is new had none.
    QString changesTo(const CardLists &cards, const PosudekData &valuation) const;

private:
    QHash<CardKey, double> prices; // unrounded
};
