// What the present owners paid: the recorded sales of the purchase contracts among the open valuation's acquisition
// titles.
#pragma once

#include "pricedata/pricerecord.h"

// As the last loading of the sheets found them in the cache of price data. A deed that has one says hasPriceRecord.
const KN_CenoveUdaje &titlePrices();

// Has them looked up whenever sheets are loaded, and forgotten with the valuation.
void addTitlePriceSteps();
