// Whom a report and its mail name beside the client. The head keeps what was entered in parts of its window that are
// hidden now.
#pragma once

#include "valuation/head.h"

inline bool isForBank(const PosudekHead &head)
{
    return !head.Odhad_Zp && head.banka_pro;
}

inline bool hasOwnPayer(const PosudekHead &head)
{
    return !head.Odhad_Zp && !head.shodny_platce;
}
