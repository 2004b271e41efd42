// The orders in which price records are browsed.
#pragma once

#include "pricedata/pricerecord.h"

// Codes and texts of the orders; the first is the usual one.
extern const CodeTable priceOrders;

// Sorts indices of the records. Those that the order can't tell apart come as they were loaded.
void sortPriceRecords(std::vector<quint32> &indices, const KN_CenoveUdaje &sales, int order);
