#include "views/server/installbanks.h"

void installBanks(Shell &) {}
