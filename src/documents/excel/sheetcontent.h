// The cells of a sheet until they are saved. Lists have hundreds of thousands, so a cell is small and no XML node.
#pragma once

#include <QtGlobal>

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <vector>

struct WrittenCell {
    enum Kind : quint8 { Empty, Text, Number, Formula };

    double number = 0; // of a formula its result
    quint32 text = 0;  // where the text or formula begins in the row's texts
    quint16 column = 0;
    Kind kind = Empty;
};

struct WrittenRow {
    std::vector<WrittenCell> cells; // by column
    std::string texts;              // as they stand in XML, each ended by a zero
    bool bold = false;
};

// The rows of a list; the first one is the pattern of all.
struct ListRows {
    int first = 0;
    int count = 0;

    // An empty list still takes up its first row.
    int last() const { return first + std::max(count, 1) - 1; }
};

struct SheetContent {
    std::map<int, WrittenRow> rows;
    std::optional<ListRows> list;
    std::vector<std::pair<int, int>> hiddenColumns;
    bool overflows = false; // something was written outside of what a sheet can hold
};
