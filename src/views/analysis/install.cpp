#include "views/analysis/install.h"

void installAnalysis(Shell &) {}
