// What the user has entered into a cell, and how it is taken back.
#pragma once

#include "toolkit/grid/row.h"

struct GridInput {
    quint64 id = 0; // of its row
    int row = -1;   // where that has none
    int column = -1;
    const void *list = nullptr; // that its record is in

    QVariant value;                            // that the record had before
    std::function<void(void *record)> putBack; // all of the record, where more than the value changes
    GridRow after;                             // what the input has left; nothing is taken back from another row
};
