// Tests with the client's tables, empty at the start of each, on one server for all of them.
#pragma once

#include "support/database_server.h"
#include "support/matchers.h"
#include "support/test_program.h"
#include "support/test_user.h"

class WithDatabase : public testing::Test {
protected:
    WithDatabase() { server().reset(); }
    static DatabaseServer &server()
    {
        static DatabaseServer one;
        return one;
    }

    TestProgram program; // where the plug-in is
    TestUser user;
};
