#include "views/reports/settledvaluation.h"

#include "foundation/user.h"
#include "toolkit/forms/openinput.h"
#include "valuation/open/dates.h"
#include "valuation/open/openvaluation.h"

bool settleValuation()
{
    if (!takeOverInput())
        return false;
    notices::send(Notice::SubjectNeeded);
    if (const QString newDay = leaveRemovedDay(g_Posudek, RemovedDay::IsNeeded); !newDay.isEmpty()) {
        notices::send(Notice::CardDateChanged, Notice::SubjectChanged, Notice::CardsChanged, Notice::ValuesChanged);
        user::tell(newDay, "Zpracováno ke dni");
    }
    return true;
}
