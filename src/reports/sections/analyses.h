// The chapters on comparables and on what they give. The analyses must have been numbered and evaluated. Each writes
// nothing while neither of its methods is on.
#pragma once

#include "reports/report.h"

class Analyzy;
class PosudekData;

// "Analýza trhu"
void WriteAnalyzaTrhu(Report &report, const PosudekData &valuation, const Analyzy &analyses, int level);
// "Analýza nájemného"
void WriteAnalyzaNajmu(Report &report, const PosudekData &valuation, const Analyzy &analyses, int level);

// An opinion has the comparables of both among its findings. There the two above stand below level 1 and only tell what
// follows from them.
void WriteSrovnatelne(Report &report, const PosudekData &valuation, const Analyzy &analyses, int level);
