// The settings for banks and the export of a valuation for them.
#pragma once

class Shell;

void installBanks(Shell &shell);
