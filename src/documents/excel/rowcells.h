// Adds a row to a sheet's list and fills it from left to right.
#pragma once

#include "documents/excel/sheet.h"

class RowCells {
public:
    explicit RowCells(Sheet &sheet)
        : row(sheet.addRow())
    {
    }
    void skip(int columns) { column += columns; }
    void number(auto value) { row.setNumber(column++, double(value)); }
    void unlessZero(auto value) { value != 0 ? number(value) : skip(1); }
    void text(const QString &text) { text.isEmpty() ? skip(1) : row.setText(column++, text); }

private:
    Sheet::Row row;
    int column = 0;
};
