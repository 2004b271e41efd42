// What the calculations of the cards read of their valuation. A valuation turns into one by itself:
//
//     card.Recalculate(g_Posudek);
//
// For many cards make one and use it for all, since it indexes the sheets when it is first asked about them. It is
// made for one piece of work and doesn't notice when the sheets or the valued owners change.
#pragma once

#include "valuation/open/loadedsheets.h"

#include <mutex>

class PosudekData;

class CardBasis {
public:
    CardBasis(const PosudekData &valuation);
    // While a valuation is being loaded, its sheets are with the job.
    CardBasis(const PosudekData &valuation, const LoadedSheets &sheets);

    const PosudekData &valuation;

    // What of a property is valued; all of one that no sheet lists.
    const ValuedShare &valuedShare(quint32 KU, quint64 IdKN) const;
    // The price of a square metre of a parcel's land, none where the agricultural prices or the sheets don't know it.
    std::optional<double> agriculturalPrice(quint64 IdKN, quint32 druh, quint32 ZPF) const;

private:
    struct Listed {
        quint64 IdKN;
        bool isLeftOut; // where several sheets list it, that one counts on which it is valued
        std::size_t sheet;

        auto operator<=>(const Listed &) const = default;
    };
    void buildIndex() const;
    // The index of the sheet that lists the property; territory 0 stands for any.
    std::optional<std::size_t> findSheet(quint32 KU, quint64 IdKN) const;

    const LoadedSheets &sheets;
    mutable std::once_flag indexed;
    mutable std::vector<Listed> properties;  // sorted
    mutable std::vector<ValuedShare> shares; // of each sheet
};
