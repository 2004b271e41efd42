// The monitoring reports of many valuations in one go.
#pragma once

#include "valuation/head.h"

// Asks, then opens each in turn, writes its report and gathers the PDF files in one folder, which it shows at the end.
// Those that are locked or can't be opened are skipped and named. No valuation may be open.
void writeAllMonitorings(const std::vector<PosudekHead> &heads, const QString &group);
