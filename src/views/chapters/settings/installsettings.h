// The dialogs in which the user and the expert say who they are.
#pragma once

class Shell;

void installSettings(Shell &shell);
