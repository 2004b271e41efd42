// What the main window tells of the valuation's report.
#pragma once

class Shell;

void installReports(Shell &shell);
