// A program that nobody has started yet and a user without data, in a place of their own.
#pragma once

#include "support/accounts.h"
#include "support/test_program.h"
#include "support/test_user.h"

#include <QDir>
#include <QTemporaryDir>

#include <gmock/gmock.h>

class FreshProgram : public testing::Test {
protected:
    FreshProgram()
    {
        qputenv("XDG_DATA_HOME", (place.path() + "/home").toLocal8Bit());
        QDir().mkpath(programFolder + "/CFG");
    }
    ~FreshProgram() override { qunsetenv("XDG_DATA_HOME"); }

    const QTemporaryDir place;
    const OwnTempFolder temporary{place.path()}; // the program's own name there is the same at each start
    const QString programFolder = place.path() + "/program";
    TestUser user;

private:
    const TestProgram started{programFolder};
};
