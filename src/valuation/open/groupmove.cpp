#include "valuation/open/groupmove.h"

#include "foundation/unattended.h"
#include "valuation/open/valuationlist.h"

static QString reasonToStay(const PosudekBase &valuation, const QString &fromGroup, const QString &toGroup)
{
    QString holder;
    if (IsPosudekLocked(valuation, fromGroup, &holder))
        return "Je zamčené uživatelem " + holder
               + "\r\nPokud je zámek váš, přesuňte ho jednotlivě a program ho odemkne.";
    const auto others = CheckPosudekNumberFree(toGroup, valuation);
    return others.empty() ? QString() : "Jeho číslo tam už má ocenění " + listedName(others.front());
}

static GroupMove move(const PosudekBase &valuation, const QString &fromGroup, const QString &toGroup)
{
    if (const QString reason = reasonToStay(valuation, fromGroup, toGroup); !reason.isEmpty())
        return {valuation, false, reason};
    const Unattended unattended;
    const bool isMoved = moveValuation(valuation, fromGroup, valuation, toGroup);
    return {valuation, isMoved, unattended.heard.join("\r\n").replace("\r\n\r\n", "\r\n")};
}

std::vector<GroupMove> moveToGroup(const std::vector<PosudekBase> &valuations, const QString &fromGroup,
                                   const QString &toGroup, Progress2 &progress)
{
    std::vector<GroupMove> moves;
    progress.setRange(0, int(valuations.size()));
    for (const PosudekBase &valuation : valuations) {
        progress.SetLine1(listedName(valuation));
        moves.push_back(progress.aborted() ? GroupMove{valuation, false, "Přesouvání jste přerušili."}
                                           : move(valuation, fromGroup, toGroup));
        progress.advance(0);
    }
    return moves;
}
