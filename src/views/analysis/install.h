// The market and rent analyses, and the overviews of what is valued.
#pragma once

class Shell;

// Connects the analyses with the open valuation, and adds their views and commands.
void installAnalysis(Shell &shell);
