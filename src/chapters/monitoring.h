// What the monitoring of a bank's client says of the valued property beside its prices.
#pragma once

#include "foundation/codetable.h"

class LoadedSheets;
struct PosudekCeny;

// The bank's kinds of property. They are matched by their texts, so every dash and blank counts.
extern const CodeTable MonitorPropertyTypes;

// Takes place and address from the largest valued building of the territorial register, and the area of the land where
// there is none yet. Land alone has a place, but no address.
void FillIdentification(PosudekCeny &ceny, const LoadedSheets &sheets);

// Of all valued parcels, those of the simplified register too.
quint64 valuedLandArea(const LoadedSheets &sheets);

// Whether there is any value to report; what was once paid for the property is none.
bool hasAnyPrice(const PosudekCeny &ceny);

// The identification as people read it, codes before their names: "CZ031  Jihočeský kraj".
struct MonitorPlace {
    QString region, district, municipality, territory;
    QString address; // "Husova 12/5a"
};
MonitorPlace describePlace(const PosudekCeny &ceny);
