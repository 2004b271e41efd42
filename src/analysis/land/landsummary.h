// The valued land of a valuation: parcel by parcel, and summed up by kind, protection class and soil quality.
#pragma once

#include "valuation/open/farmland.h"

// 0 lets everything through. Parcels of the simplified register have no kind, and pass any.
struct LandFilter {
    quint32 KU = 0;
    quint32 druh = 0;

    bool takesTerritory(quint32 code) const { return !KU || KU == code; }
    bool takesKind(quint32 code) const { return !druh || druh == code; }
};

struct ValuedParcel {
    PropertyKey key;
    QString number;
    quint32 vymera = 0;
    quint32 druh = 0;
    quint32 vyuziti = 0;
    std::vector<KN_Bpej> soils; // of farmland all, also what has no code; none in the simplified register
};

// Sheet by sheet, those of the simplified register last; also from overviews and property sets.
std::vector<ValuedParcel> listValuedParcels(const LoadedSheets &sheets, const LandFilter &filter = {});

// Square metres on the office's extracts. Parcels of the simplified register count in the total alone.
struct Pozemky_Sum {
    struct Part {
        quint32 code;
        quint64 area;
        double share; // per cent of the total
    };

    quint64 total = 0;
    // Each by its code, and only what has an area; the soil qualities first by their class.
    std::vector<Part> kinds, classes, soils;
    bool leavesOutAll = false; // what is valued stands on no extract

    void Build(const LoadedSheets &sheets, const LandFilter &filter = {});
};
