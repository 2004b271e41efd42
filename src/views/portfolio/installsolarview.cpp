#include "views/portfolio/installsolarview.h"

void installSolarView(Shell &) {}
