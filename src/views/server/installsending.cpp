#include "views/server/installsending.h"

void installSending(Shell &) {}
