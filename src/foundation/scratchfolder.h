// A new, empty folder among the system's temporary ones, which goes with this object.
#pragma once

#include "foundation/files.h"

#include <QTemporaryDir>

class ScratchFolder : public QTemporaryDir {
public:
    ScratchFolder()
        : QTemporaryDir(GetTempFolder() + "/MerixCORE-XXXXXX")
    {
    }
};
