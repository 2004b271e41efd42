// Recorded sales: choosing, loading and browsing them.
#pragma once

class Shell;

void installPriceData(Shell &shell);
