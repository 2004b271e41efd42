// Tests with the client's tables, empty at the start of each, on one server for all of them.
#pragma once

#include "platform/platform.h"
#include "support/database_server.h"
#include "support/matchers.h"
#include "support/test_user.h"

class WithDatabase : public testing::Test {
protected:
    WithDatabase()
    {
        platform::setProgramFolder(PROGRAM_FOLDER); // where the plug-in is
        server().reset();
    }
    static DatabaseServer &server()
    {
        static DatabaseServer one;
        return one;
    }

    TestUser user;
};
