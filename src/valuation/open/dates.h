// The days that a valuation's head names, beside those to which its ownership sheets are valid.
#pragma once

#include <QString>

class LoadRun;
class PosudekData;

// Dates a valuation that has no day yet by its first sheet. A day that was taken from a sheet gives way with the last one
// of that day; any other was somebody's choice, and a newer sheet is only told.
void followExtracts(LoadRun &run, PosudekData &valuation);

// After the removal of a sheet: takes the day of a newer one if that of the valuation is gone with it, and returns what to
// tell. Before older ones a day waits for the next load or output: what is removed may be on its way to be replaced.
enum class RemovedDay { MayWait, IsNeeded };
QString leaveRemovedDay(PosudekData &valuation, RemovedDay use = RemovedDay::MayWait);

// Tells that the valuation was written before one of its sheets; empty when it wasn't.
QString earlyWriting(const PosudekData &valuation);
