// A property that is picked in one view is shown by the others.
#pragma once

class LVView;
class Shell;

void linkSelection(Shell &shell, LVView &properties);
