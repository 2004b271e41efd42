// The overview of properties as an Excel workbook.
#pragma once

#include "analysis/overview/overview.h"

// A row for each property, then their totals. Without the future state its columns are hidden. On failure an older file
// stays as it is, and error tells why.
bool writeOverviewWorkbook(const std::vector<const OverviewRow *> &properties, bool withFuture, const QString &path,
                           QString &error);
