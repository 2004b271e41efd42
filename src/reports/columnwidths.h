// How wide the columns of a report's table are. Figures and short texts get what they need, long texts share the rest.
#pragma once

#include "reports/table.h"

struct WordColumnWidths {
    QList<int> widths;   // in twentieths of a point; together the room that was given
    double fontSize = 0; // a smaller one where the usual one doesn't fit
};

WordColumnWidths columnWidths(const Table &table, int room);

// The cells that the text of a sum row spreads over: its own and the empty ones behind it.
int labelSpan(const Table &table, const Table::Row &row, qsizetype column);
