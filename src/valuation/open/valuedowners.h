// Who owns the valued share of a sheet, as its legal relations name him.
#pragma once

#include "valuation/open/loadedsheet.h"

// By all these ids a burden may name the owner: as himself, as one of a couple, or as whoever manages his share.
std::vector<quint64> idsNaming(const KN_Vlastnik &owner, const KN_LV_Ex &sheet);

struct ValuedOwner {
    std::vector<quint64> ids;
    double part = 1; // of the valued share
};
// Those whose shares are valued, all while it is the whole. One without ids stands for them where the sheet doesn't tell
// what each of them has.
std::vector<ValuedOwner> valuedOwners(const LV_Item &sheet);
