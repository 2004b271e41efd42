// Land and the buildings on it should be valued together. These checks tell what belongs to a valued property but isn't
// valued with it. With territory 0 the property is looked for on all sheets.
#pragma once

#include "valuation/open/loadedsheets.h"

struct RelationCheck {
    enum Result { NotApplicable = -1, Consistent, Reported };

    Result result = NotApplicable; // also when the property isn't found or isn't valued
    QString text;                  // a line for each finding

    // Whether the property can't be said to be in order.
    bool isDoubtful() const { return result != Consistent; }
};

// The parcels under a building that is a property of its own.
RelationCheck CheckBuildingParcels(const LoadedSheets &sheets, quint32 KU, quint64 building);
// The other parcels under the building that is part of a parcel.
RelationCheck CheckParcelBuildings(const LoadedSheets &sheets, quint32 KU, quint64 parcel);
// The building that stands on a parcel without being part of it.
RelationCheck CheckBuildingOnParcel(const LoadedSheets &sheets, quint32 KU, quint64 parcel);
