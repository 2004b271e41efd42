// What is written into one sheet of a workbook. The manual is in workbook.h.
#pragma once

#include "documents/excel/sheetcontent.h"

#include <QString>

class Sheet {
public:
    // A handle of one row, good for as long as the workbook is. A cell that is written twice keeps the later value.
    class Row {
    public:
        // Stays a text whatever it looks like, so this is also the way for ids of more than 15 digits.
        void setText(int column, const QString &text);
        // What is no finite number leaves the cell empty.
        void setNumber(int column, double number);
        // A formula in the English form that files have, such as "SUBTOTAL(109,E5:E20)". The result is for viewers
        // that don't calculate.
        void setFormula(int column, const QString &formula, double result);
        // The row's written cells are bold, as totals are.
        void setBold() { row->bold = true; }

    private:
        friend Sheet;
        Row(SheetContent &sheet, int index);
        void set(int column, WrittenCell::Kind kind, double number = 0, const QString &text = {});

        SheetContent *sheet;
        WrittenRow *row;
    };

    // The row at that place.
    Row row(int index) { return Row(content, index); }

    // Begins the sheet's list. What is written from this row down takes the formats that the template has in it, and
    // the template's filter, table, print area and conditional formats grow with the list.
    void beginList(int firstRow);
    // A new row at the end of the list.
    Row addRow();
    // The first row behind the list.
    int listEnd() const;
    // One column of the list for formulas, such as "E5:E20"; of an empty list its first row.
    QString listCells(int column) const;

    // Hides the columns from the first through the last one.
    void hideColumns(int first, int last) { content.hiddenColumns.emplace_back(first, last); }

private:
    friend class Workbook;
    SheetContent content;
};
