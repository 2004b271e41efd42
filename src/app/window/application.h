// The running program: one copy of it, its look, and how its code speaks to people.
#pragma once

// Runs the program until its main window is closed and returns the exit code.
int runApplication(int argc, char **argv);
