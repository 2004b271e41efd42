// The data cards of the open valuation and the windows that edit them.
#pragma once

class Shell;

void installDataCards(Shell &shell);
// The windows alone, for cards that are connected to their valuation already.
void addCardWindows(Shell &shell);
