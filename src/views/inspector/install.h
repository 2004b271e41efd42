// The pane that follows the selection.
#pragma once

class Shell;

void installInspector(Shell &shell);
