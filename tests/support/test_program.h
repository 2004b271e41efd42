// Which folder the program takes for its own, for as long as one of these lives: the built one, where its templates and
// plug-ins are, unless the test names another.
#pragma once

#include "platform/platform.h"

class TestProgram {
public:
    explicit TestProgram(const QString &folder = PROGRAM_FOLDER) { platform::setProgramFolder(folder); }
    ~TestProgram() { platform::setProgramFolder(before); }
    TestProgram(const TestProgram &) = delete;
    TestProgram &operator=(const TestProgram &) = delete;

private:
    const QString before = platform::programFolder();
};
