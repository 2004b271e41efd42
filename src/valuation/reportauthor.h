// Who answers for a report, as far as mail and a bank are told of him.
#pragma once

#include "valuation/banks.h"
#include "valuation/useridentity.h"

struct ReportAuthor {
    static constexpr const char *element = "Zpracovatel";
    static std::span<const Field> fields();

    UserIdentity identity = g_UserIdentity;
    Banka_CS_Cfg atBank = g_BankyCfg.CS;

    bool isAnother = false; // than the program's user
};
