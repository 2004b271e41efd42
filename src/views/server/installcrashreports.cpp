#include "views/server/installcrashreports.h"

void installCrashReports(Shell &) {}
