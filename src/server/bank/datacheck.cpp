#include "server/bank/datacheck.h"

QString problemsForBank(const LoadedSheets &, const CardLists &)
{
    return {};
}
