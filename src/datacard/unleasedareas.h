// Fills the unleased rows of the income method with what a card knows of its areas, less what is leased.
#pragma once

#include "datacard/card.h"

// How the rows are made. The values are the ids of the menu.
enum class UnleasedFill { ByCategory = 1, ByCategoryAndStorey, RowByRow, Land };

// The ways that the card's kind has.
MenuList unleasedFillMenu(const DKartaBase &card);

// What the appraiser should look at afterwards.
struct UnleasedFillReport {
    bool mixedCoefficients = false; // areas with different ones were added up
    int notSubtracted = 0;          // leases that fit no row
    int withoutSize = 0;            // leases without area or pieces, of a category that has unleased rows
    bool allLeased = false;         // there are areas, and nothing of them is left

    // For the user; empty when all went well.
    QString text() const;
};

// Replaces the unleased rows, and switches on the coefficients that the comparative method uses.
UnleasedFillReport fillUnleased(DKartaBase &card, UnleasedFill way);

// After the parcel's area has changed: a single row that stood for the whole of the former one goes on doing so.
void followParcelArea(DKartaParcela &parcel, quint32 formerArea);

// What the rooms of a category measure by now, and what the income method still counts with.
struct OutdatedArea {
    AreaRow category;
    double measured, counted; // in its unit
};
// The categories whose rooms have changed since the unleased rows were made from them. None where these were typed, and
// none of which only a part is let.
std::vector<OutdatedArea> outdatedAreas(const DKartaBase &card);
