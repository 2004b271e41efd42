// The program from its start to its end.
#pragma once

#include <functional>

class Shell;

// Whoever measures the program may install something of his own in it.
int runApplication(int argc, char **argv, const std::function<void(Shell &)> &installMore = {});
