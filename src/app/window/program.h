// The whole program: its main window, with all subsystems installed in it.
#pragma once

#include "app/window/mainframe.h"

class Program {
public:
    Program();

    CMainFrame &frame() { return mainFrame; }
    Shell &shell() { return mainFrame.shell(); }

private:
    Commands commands;
    Documents documents{commands};
    CMainFrame mainFrame{documents};
};
