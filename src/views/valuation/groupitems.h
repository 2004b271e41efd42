// The groups of valuations as forms offer them.
#pragma once

#include "toolkit/forms/combobox.h"
#include "valuation/open/valuationlist.h"

// Each with its description. Their ids are their places in the list of groups.
ComboItems groupItems(bool withDeleted);
