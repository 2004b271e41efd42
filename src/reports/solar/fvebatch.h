// The photovoltaic reports of all valued buildings.
#pragma once

#include "foundation/job.h"

class PosudekData;

// Writes them on all cores; the log names the buildings in their order. Once the job is to stop, reports that are being
// written are finished and no further ones begun. Reports that another program has signed or changed stay when only new
// ones are wanted, or on demand.
void writeFveReports(const PosudekData &valuation, bool onlyNew, Progress2 &job, bool keepsEdited = false);
