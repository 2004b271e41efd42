// A main window without any subsystem. A fixture that derives from it installs in its shell what it tests.
#pragma once

#include "views/shell/shell.h"

struct TestFrame {
    Commands commands;
    Documents documents{commands};
    FrameWindow frame{documents, Ribbon::Main};
    Shell shell{frame};
};
