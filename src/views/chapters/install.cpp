#include "views/chapters/install.h"

#include "views/shell/shell.h"

void installChapters(Shell &) {}
