// The map: its window, which follows what is chosen elsewhere, and the cleaning of its cache in the background.
#pragma once

class Shell;

void installMap(Shell &shell);
