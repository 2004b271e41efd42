// Adverts as the portals' pages show them. The readers look for fixed pieces of the HTML; what they don't find stays
// empty.
#pragma once

#include "analysis/listings/listing.h"

// It takes the kind of offer and of property from the address, and locates the advert by its position.
Listing ParseSrealityPage(const QString &address, const QString &page);
// It finds the municipality by its name.
Listing ParsePortal2Page(const QString &address, const QString &page);
