// The days that a valuation's head names, beside those to which its ownership sheets are valid.
#pragma once

#include <QString>

class LoadRun;
class PosudekData;

// Dates a valuation that has no day yet by its first sheet. A day that was taken from a sheet gives way with the last one
// of that day; any other was somebody's choice, and a newer sheet is only told.
void followExtracts(LoadRun &run, PosudekData &valuation);

// Tells that the valuation was written before one of its sheets; empty when it wasn't.
QString earlyWriting(const PosudekData &valuation);
