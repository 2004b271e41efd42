// What happens between the first sight of the main window and its use.
#pragma once

class CMainFrame;

// Reads the settings, finds the program's folders and lets every subsystem start. False when the folders can't be used:
// the user was told why, and the program must end.
bool startProgram(CMainFrame &frame);

// Adds what the program itself does at its start and end.
void addStartSteps();
