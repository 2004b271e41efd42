// Choosing the owners whose shares of a sheet are valued. While none is chosen, the whole sheet is.
#pragma once

#include "foundation/propertykey.h"

struct PosudekVlItem;

// Asks, and makes an owner's share a valued one, on demand on his other sheets too, or takes that choice back. Cards
// and views follow by notices.
void OnSetValuedShare(const PropertyKey &sheet, const PosudekVlItem &share);
