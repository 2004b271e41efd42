// The look of a report's tables: which styles their cells take, and which rows stay together.
#pragma once

#include "documents/word/blocks.h"
#include "reports/report.h"

// The room is the width of the text, in twentieths of a point.
WordTable wordTable(const Table &table, int room);
WordTable wordTable(const Facts &facts, int room);
WordTable wordTable(const QList<Report::Result> &results, int room);
