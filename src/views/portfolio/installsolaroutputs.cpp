#include "views/portfolio/installsolaroutputs.h"

void installSolarOutputs(Shell &) {}
