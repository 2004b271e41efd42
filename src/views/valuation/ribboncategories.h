// The categories of the ribbon follow whether a valuation is open, and what its methodology asks for.
#pragma once

class Shell;

void linkRibbonCategories(Shell &shell);
