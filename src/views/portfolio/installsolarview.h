// The solar view and its category of the ribbon.
#pragma once

class Shell;

void installSolarView(Shell &shell);
