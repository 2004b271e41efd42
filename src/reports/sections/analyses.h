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

// The same of both in an opinion, where the comparables are findings and what follows from them isn't.
void WriteSrovnatelne(Report &report, const PosudekData &valuation, const Analyzy &analyses, int level);
void WriteVyhodnoceni(Report &report, const PosudekData &valuation, const Analyzy &analyses, int level);
