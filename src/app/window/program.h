// The whole program: its main window, and the commands, views and notices of all its parts.
#pragma once

#include "app/window/mainframe.h"
#include "toolkit/frame/documents.h"

#include <memory>

class LVView;
class ValuationCommands;

class Program {
public:
    Program();
    ~Program();

    CMainFrame &frame() { return mainFrame; }
    LVView &properties() { return propertyList; }

private:
    Commands commands;
    Documents documents{commands};
    CMainFrame mainFrame{documents};
    LVView &propertyList; // in a pane of the main window
    std::unique_ptr<ValuationCommands> valuationCommands;
};
