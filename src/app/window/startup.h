// What happens between the first sight of the main window and its use.
#pragma once

class Shell;

// Reads the settings, finds the program's folders and lets every subsystem start. False when the folders can't be used:
// the user was told why, and the program must end.
bool startProgram(Shell &shell);
