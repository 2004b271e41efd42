// The groups of valuations as forms offer them.
#pragma once

#include "toolkit/forms/comboitems.h"

// Each with its description. Their ids are their places in the list of groups.
ComboItems groupItems(bool withDeleted);
