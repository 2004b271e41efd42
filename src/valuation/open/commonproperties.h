// Properties that several extracts list: what has moved to another sheet is still on the older extract of its former one.
// It is valued once, unless the appraiser ticks it on each.
#pragma once

#include "valuation/open/loadedsheets.h"

// The first ten of them, and how many there are.
QString firstOf(const QStringList &names);

// Leaves to the newer extract what both the added and another one value. Returns what the older ones lost.
NamedProperties valueOnce(LoadedSheets &sheets, LV_Item &added);

// Values all that is wanted and isn't valued on an extract of another date; of two such extracts only the newer one's.
// Returns what was left out for that.
NamedProperties valueAll(LoadedSheets &sheets, const std::function<bool(const PropertyPointer &)> &isWanted);

// Before a sheet is removed: what is valued on it alone stays valued where another extract lists it. Returns that.
NamedProperties passOn(LoadedSheets &sheets, const LV_Item &leaving);

// What counts several times, since each of these extracts values it.
struct RepeatedProperties {
    std::vector<const LV_Item *> sheets;
    QStringList names;

    bool areOfDifferentDates() const;
    QString sheetNames() const; // "LV 12, LV 48 Lhota"
};
std::vector<RepeatedProperties> repeatedProperties(const LoadedSheets &sheets);
