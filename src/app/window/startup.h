// What happens between the first sight of the main window and its use, and when the program ends.
#pragma once

#include "foundation/steps.h"

class CMainFrame;

// Reads the settings, finds the program's folders and lets every subsystem start. False when the folders can't be used:
// the user was told why, and the program must end.
bool startProgram(CMainFrame &frame);

// What each subsystem does at the start, when the folders are known, and at the end.
Steps<CMainFrame &> &startSteps();
Steps<> &endSteps();
