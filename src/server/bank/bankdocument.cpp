#include "server/bank/bankdocument.h"

bool writeBankDocument(const PosudekData &, const CardLists &, const Analyzy &, const QString &, QString *)
{
    return false;
}
