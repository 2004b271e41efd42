// No price changes without being told, and none stays so where its property is another one by now: what a load finds in
// the cards' files is compared with what it makes of them.
//
//     const FormerPrices former(cards, metodika, sheets.list); // right after the files were read
//     ...
//     run.tell(former.changesTo(g_DKarty, valuation));
#pragma once

#include "datacard/store/cardlists.h"

class PosudekData;
struct PosudekLV;

// What a price may rest on and the cadastre may change; 0 where the card doesn't value it.
struct RecordedFacts {
    quint32 landKind = 0, landUse = 0, area = 0;
    quint64 building = 0;
    quint32 buildingUse = 0, unitUse = 0;

    bool operator==(const RecordedFacts &) const = default;
};

class FormerPrices {
public:
    FormerPrices() = default;
    // The final prices of the valued shares in both states.
    FormerPrices(const CardLists &cards, const PosudekMetodika &metodika, const PosudekLV &list);

    // A line for each valued property that is now shown with another price, below a heading, and below another one for
    // each whose price doesn't follow what the cadastre has changed; nothing without any. A property whose card is new had
    // no price.
    QString changesTo(const CardLists &cards, const PosudekData &valuation) const;

private:
    struct Former {
        double price; // unrounded
        double share;
        RecordedFacts facts;
    };
    QHash<CardKey, Former> prices;
};
