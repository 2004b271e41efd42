// The analyses of the market and the overviews of properties in the main window.
#pragma once

class Shell;

void installAnalysis(Shell &shell);
