// The valuation's report in the main window: its commands, and when it was written.
#pragma once

class Shell;

void installReports(Shell &shell);
