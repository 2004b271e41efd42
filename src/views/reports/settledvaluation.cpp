#include "views/reports/settledvaluation.h"

#include "toolkit/forms/openinput.h"

bool settleValuation()
{
    if (!takeOverInput())
        return false;
    notices::send(Notice::SubjectNeeded);
    return true;
}
