// Updates of the program, sample data and the maker's pages.
#pragma once

class Shell;

void installUpdates(Shell &shell);
