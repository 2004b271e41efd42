#include "views/datacard/install.h"

#include "views/shell/shell.h"

void installDataCards(Shell &) {}
