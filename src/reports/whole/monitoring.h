// "Monitoring nemovitosti": the short report by which a bank follows the value of what is pledged to it.
#pragma once

#include "foundation/job.h"

class PosudekData;

// Draws its maps anew, and writes "Monitor.docx" and "Monitor.pdf" into the valuation's folder of exports; within a job.
// Only Done and DoneWithErrors mean that this run has written both.
Progress2::Result WriteMonitorReport(const PosudekData &valuation, Progress2 &job);
QString monitorPdfPath(const PosudekData &valuation);
