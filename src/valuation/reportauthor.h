// Who answers for a report, as far as mail and a bank are told of him.
#pragma once

#include "valuation/banks.h"
#include "valuation/useridentity.h"

struct ReportAuthor {
    static constexpr const char *element = "Zpracovatel";
    static std::span<const Field> fields();
    // The person who acts as the valuer of a company; null when the author himself is the valuer.
    const Objednatel *chosenValuer() const;

    UserIdentity identity = g_UserIdentity;
    Banka_CS_Cfg atBank = g_BankyCfg.CS;

    bool isAnother = false; // than the program's user
    QString names;          // as the report has them, if they are others than his
};
