#include "views/portfolio/installimports.h"

void installImports(Shell &) {}
