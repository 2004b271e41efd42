#include "views/pricedata/install.h"

#include "views/shell/shell.h"

void installPriceData(Shell &) {}
