// The valuation's report in the main window: its commands, and when it was written.
#pragma once

#include "toolkit/frame/commands.h"

class Shell;

void installReports(Shell &shell);

// The state of commands for which the open valuation has to be an expert opinion.
CommandUpdate withOpinion(const Shell &shell);
