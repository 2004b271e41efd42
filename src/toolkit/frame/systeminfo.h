// What the program runs on, and whether that suffices.
#pragma once

#include "platform/platform.h"

#include <QList>
#include <QSize>

struct SystemInfo {
    struct Monitor {
        QSize size; // in its own pixels
        int dpi = 96;
        bool primary = false;
    };
    platform::ComputerInfo computer;
    QList<Monitor> monitors; // at most three

    static SystemInfo current();
};

// A description for people, with the program's own version when asked.
QString FormatComputerInfo(const SystemInfo &info, bool withProgramVersion);

// What falls short of the program's requirements.
struct SystemFindings {
    QString text;
    int errors = 0;
    int warnings = 0;
};
SystemFindings evaluateSystem(const SystemInfo &info);
