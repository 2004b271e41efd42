// An Excel workbook made from a template, which may be the program's own or one that a user has saved anew.
//
//     Workbook book;
//     if (!book.open(templatePath, &error))
//         return false;
//     Sheet &sheet = book.sheet(0);
//     sheet.row(0).setText(1, "orná půda");
//
//     sheet.beginList(4);                              // the template's row 4 shows what the list's rows look like
//     for (const Sale &sale : sales) {
//         Sheet::Row row = sheet.addRow();
//         row.setText(0, sale.name);
//         row.setNumber(4, sale.price);
//     }
//     Sheet::Row total = sheet.row(sheet.listEnd() + 1);
//     total.setBold();
//     total.setFormula(4, "SUM(" + sheet.listCells(4) + ")", sum);
//     return book.save(path, &error);
//
// Sheets, rows and columns count from 0, and cells can be written in any order. Writing never fails: what went wrong,
// such as a sheet that the template doesn't have, is told by save. Formats come from the template. Its own formulas
// are calculated anew when the workbook is opened; all else in it stays as it was.
//
// The program's templates are described in tools/make-excel-templates.
#pragma once

#include "documents/excel/sheet.h"

#include <QString>

#include <map>

class Workbook {
public:
    // False when the file is no readable workbook; error tells why.
    bool open(const QString &templatePath, QString *error = nullptr);
    // The same for one of the program's own templates, such as "CU_Parcely.xlsx"; the error names its file.
    bool openOwn(const QString &templateName, QString *error = nullptr);
    // Replaces the file once the new one is complete; on failure the old one stays and error tells why.
    bool save(const QString &path, QString *error = nullptr) const;

    // The sheet at that place among the template's tabs.
    Sheet &sheet(int index) { return sheets[index]; }
    // The workbook opens on this sheet.
    void setActiveSheet(int index) { activeSheet = index; }

private:
    QByteArray templateBytes;
    std::map<int, Sheet> sheets;
    std::optional<int> activeSheet;
};
