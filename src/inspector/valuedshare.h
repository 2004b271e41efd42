// Choosing the owners whose shares of a sheet are valued. While none is chosen, the whole sheet is.
#pragma once

#include "foundation/propertykey.h"

class PosudekData;
struct PosudekVlItem;

// Asks, and makes an owner's share a valued one, on demand on his other sheets too, or takes that choice back. Cards
// and views follow by notices.
void OnSetValuedShare(PosudekData &valuation, const PropertyKey &sheet, const PosudekVlItem &share);
