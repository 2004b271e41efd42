// Moves several valuations to another group at once.
#pragma once

#include "foundation/job.h"
#include "valuation/identity.h"

struct GroupMove {
    PosudekBase valuation;
    bool isMoved = false;
    QString note; // why it stays, or what else there is to tell of it
};

// They keep their numbers, names and years. One that somebody works on, whose number is taken or that can't be moved
// stays as it is, and the others go on, unless the user stops it. Nobody is asked or told anything meanwhile.
std::vector<GroupMove> moveToGroup(const std::vector<PosudekBase> &valuations, const QString &fromGroup,
                                   const QString &toGroup, Progress2 &progress);
