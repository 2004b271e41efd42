// The data cards of the open valuation and the windows that edit them.
#pragma once

class Shell;

void installDataCards(Shell &shell);
