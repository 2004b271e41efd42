#include "views/server/installupdates.h"

void installUpdates(Shell &) {}
