#include "documents/excel/workbook.h"
#include "documents/package/package.h"
#include "foundation/files.h"
#include "support/read_workbook.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <cmath>

namespace {

const QString landTemplate = "resources/data/Sablony/CU_Parcely.xlsx";

using Facts = QList<std::pair<QString, QString>>;

class WorkbookTest : public testing::Test {
protected:
    // Saves the workbook and compares with what the second reader finds in it.
    void expectSaved(const Facts &expected)
    {
        QString error;
        ASSERT_TRUE(book.save(result, &error)) << qPrintable(error);
        QHash<QString, QString> found;
        for (const QString &line : readWorkbook(result))
            found[line.section('=', 0, 0)] = line.section('=', 1);
        for (const auto &[name, value] : expected)
            EXPECT_EQ(found.value(name), value) << qPrintable(name);
    }

    // A template with what people and their programs add: tests/documents/excel/resaved holds its parts.
    QString resavedTemplate() const
    {
        Package package;
        EXPECT_TRUE(package.load(landTemplate));
        const QString parts = "tests/documents/excel/resaved/";
        const auto add = [&](const QString &name, const QString &kind, const QString &owner = {}) {
            QByteArray bytes;
            EXPECT_EQ(ReadFileBytes(parts + ExtractFileName(name), bytes), 0);
            package.write(name, bytes, "application/vnd.openxmlformats-officedocument.spreadsheetml." + kind + "+xml");
            if (!owner.isEmpty())
                package.relate(owner, kind, name);
        };
        add("xl/workbook.xml", "sheet.main");
        add("xl/styles.xml", "styles");
        add("xl/worksheets/sheet1.xml", "worksheet");
        add("xl/worksheets/sheet2.xml", "worksheet", "xl/workbook.xml");
        add("xl/sharedStrings.xml", "sharedStrings", "xl/workbook.xml");
        add("xl/calcChain.xml", "calcChain", "xl/workbook.xml");
        add("xl/tables/table1.xml", "table", "xl/worksheets/sheet2.xml");
        const QString path = folder.filePath("template.xlsx");
        EXPECT_TRUE(writeFileSafely(path, package.toBytes()));
        return path;
    }

    QTemporaryDir folder;
    const QString result = folder.filePath("result.xlsx");
    Workbook book;
};

TEST_F(WorkbookTest, AListTakesTheFormatsOfItsFirstRowAndItsFilterEndsBeforeTheTotals)
{
    ASSERT_TRUE(book.open(landTemplate));
    Sheet &sheet = book.sheet(0);
    sheet.beginList(4);
    for (int i = 0; i < 3; ++i) {
        Sheet::Row row = sheet.addRow();
        row.setNumber(4, 1);
        row.setNumber(6, 0.1 + i);
        row.setText(0, "Žďár");
        row.setNumber(4, 123'456'789'012 + i);
    }
    Sheet::Row total = sheet.row(sheet.listEnd() + 1);
    total.setBold();
    total.setFormula(4, "=IF(1<2,SUM(" + sheet.listCells(4) + "))", 370'370'367'039);
    sheet.row(0).setText(1, "orná půda");

    expectSaved({{"Pozemky!A1", "'Druh pozemku'"},
                 {"Pozemky!B1", "'orná půda'"},
                 {"Pozemky!B1 format", "General bold"},
                 {"Pozemky!A4", "'Katastrální území'"},
                 {"Pozemky!A7", "'Žďár'"},
                 {"Pozemky!E7", "123456789014"},
                 {"Pozemky!E7 format", "#,##0"},
                 {"Pozemky!G5", "0.1"},
                 {"Pozemky!E8", "None"},
                 {"Pozemky!E9", "'=IF(1<2,SUM(E5:E7))' -> 370370367039"},
                 {"Pozemky!E9 format", "#,##0 bold"},
                 {"Pozemky!filter", "A4:G7"},
                 {"Pozemky!frozen", "A5"},
                 {"Pozemky!size", "A1:G9"}});
}

TEST_F(WorkbookTest, OddValuesArriveAsWhatTheyAre)
{
    ASSERT_TRUE(book.open(landTemplate));
    Sheet::Row row = book.sheet(0).row(2);
    Facts expected;
    const auto next = [&](const char *found) {
        expected.append({QString("Pozemky!%1%2").arg(QChar('H' + int(expected.size()))).arg(3), found});
        return 6 + int(expected.size());
    };
    row.setText(next("'=HYPERLINK(\"x\")'"), "=HYPERLINK(\"x\")");
    row.setText(next("'18446744073709551615'"), "18446744073709551615");
    row.setText(next("' <a> & ]]> '"), " <a> & ]]> ");
    row.setText(next("'a\\nbc'"), QString("a\r\nb\f") + QChar(0) + QChar(0xFFFF) + "c");
    row.setText(next("None"), "");
    row.setNumber(next("None"), NAN);
    row.setNumber(next("-1e-07"), -0.0000001);
    row.setText(26, "AA");
    expectSaved(expected + Facts{{"Pozemky!H3 format", "General quoted"}, {"Pozemky!AA3", "'AA'"}});

    row.setText(0, "_x0041_");
    row.setText(1, QString(40'000, 'q'));
    ASSERT_TRUE(book.save(result));
    Package saved;
    ASSERT_TRUE(saved.load(result));
    const QByteArray cells = saved.read("xl/worksheets/sheet1.xml");
    EXPECT_TRUE(cells.contains(">_x005F_x0041_<"));
    EXPECT_TRUE(cells.contains('>' + QByteArray(32'767, 'q') + '<'));
}

TEST_F(WorkbookTest, WhatAUserAddedToTheTemplateStaysAndGrowsWithTheList)
{
    const QString path = resavedTemplate();
    ASSERT_TRUE(book.open(path));
    Sheet &sheet = book.sheet(1);
    sheet.beginList(1);
    for (int i = 0; i < 4; ++i) {
        Sheet::Row row = sheet.addRow();
        row.setText(0, "2.1.2026");
        row.setNumber(1, i);
    }
    sheet.hideColumns(3, 4);
    sheet.hideColumns(7, 7);
    book.sheet(0).row(1).setNumber(0, 5);
    book.setActiveSheet(1);

    expectSaved({{"active", "Moje ceny"},
                 {"Úvod!selected", "False"},
                 {"Úvod!A1", "'Cena'"},
                 {"Úvod!B1", "'=SUM(Ceny)' -> None"},
                 {"Úvod!A2", "5"},
                 {"Úvod!A3", "None"}, // filled down from A2
                 {"Moje ceny!selected", "True"},
                 {"Moje ceny!A1", "'Datum'"},
                 {"Moje ceny!A5", "'2.1.2026'"},
                 {"Moje ceny!B3", "1"},
                 {"Moje ceny!B5 format", "0.0 \"days\""},
                 {"Moje ceny!C3", "None"}, // the table's totals
                 {"Moje ceny!C5 format", "0.0 \"days\""},
                 {"Moje ceny!height5", "30.0"},
                 {"Moje ceny!F4", "'Poznámka'"},
                 {"Moje ceny!columns", "1-3:20 4-4:20h 5-5:20h 6-6:20 8-8:9h"},
                 {"Moje ceny!tables", "[('A1:C5', 'A1:C5', None)]"},
                 {"Moje ceny!conditions", "['B2:B5']"},
                 {"Ceny", "'Moje ceny'!$B$2:$B$5"},
                 {"Jinde", "Úvod!$A$2"}});

    Package before, after;
    ASSERT_TRUE(before.load(path) && after.load(result));
    EXPECT_EQ(after.read("xl/sharedStrings.xml"), before.read("xl/sharedStrings.xml"));
    EXPECT_FALSE(after.contains("xl/calcChain.xml"));
    for (const char *part : {"[Content_Types].xml", "xl/_rels/workbook.xml.rels"})
        EXPECT_FALSE(after.read(part).contains("calcChain")) << part;
}

TEST_F(WorkbookTest, ALongListArrivesWhole)
{
    ASSERT_TRUE(book.open(landTemplate));
    Sheet &sheet = book.sheet(0);
    sheet.beginList(4);
    for (int i = 1; i <= 5000; ++i) // many times what is packed at once
        sheet.addRow().setNumber(4, i);
    expectSaved({{"Pozemky!E2504", "2500"}, {"Pozemky!E5004", "5000"}, {"Pozemky!filter", "A4:G5004"}});
}

TEST_F(WorkbookTest, FailuresAreToldAndLeaveTheOldFile)
{
    QString error;
    EXPECT_FALSE(book.open(folder.filePath("none.xlsx"), &error));
    EXPECT_FALSE(book.save(result));
    EXPECT_FALSE(book.open("resources/data/Sablony/_prazdny.docx", &error));
    EXPECT_EQ(error, "Soubor není sešitem Excelu.");
    Package withoutTexts;
    ASSERT_TRUE(withoutTexts.load(landTemplate));
    withoutTexts.relate("xl/workbook.xml", "sharedStrings", "xl/sharedStrings.xml");
    ASSERT_TRUE(writeFileSafely(result, withoutTexts.toBytes()));
    EXPECT_FALSE(book.open(result, &error));
    EXPECT_EQ(error, "Soubor je poškozený.");

    ASSERT_TRUE(book.open(landTemplate));
    EXPECT_FALSE(book.save(folder.filePath("none/result.xlsx"), &error));
    ASSERT_TRUE(writeFileSafely(result, "old"));
    book.sheet(2).row(0).setNumber(0, 1);
    EXPECT_FALSE(book.save(result, &error));
    EXPECT_EQ(error, "Šablona nemá list č. 3.");

    ASSERT_TRUE(book.open(landTemplate));
    book.sheet(0).row(1'048'576).setNumber(0, 1);
    EXPECT_FALSE(book.save(result, &error));
    EXPECT_EQ(error, "Údaje se nevejdou na list sešitu.");

    ASSERT_TRUE(book.open(landTemplate));
    ASSERT_TRUE(writeFileSafely(folder.filePath(".~lock." + ExtractFileName(result) + '#'), "an office program"));
    EXPECT_FALSE(book.save(result, &error));
    EXPECT_TRUE(error.startsWith("Soubor je otevřený v jiném programu."));
    QByteArray kept;
    ReadFileBytes(result, kept);
    EXPECT_EQ(kept, "old");
}

} // namespace
