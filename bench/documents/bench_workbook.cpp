// Long lists as Excel workbooks. 20,000 rows may take 150 MB; libxlsxwriter needs 1.4 s without a
// template, openpyxl 8.4 s. The memory is the "maximum resident set size" of `/usr/bin/time -v`.
#include "documents/excel/workbook.h"
#include "foundation/date.h"

#include <QRandomGenerator>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

// Sales of units with all 36 columns filled, and no two rows alike.
static void writeWorkbook(benchmark::State &state)
{
    state.counters["limit_ms"] = 1000;
    const QTemporaryDir folder;
    QRandomGenerator random(1);
    for (auto _ : state) {
        Workbook book;
        book.open("resources/data/Sablony/CU_Jednotky.xlsx");
        Sheet &sheet = book.sheet(0);
        sheet.beginList(2);
        for (int i = 0; i < 20'000; ++i) {
            Sheet::Row row = sheet.addRow();
            for (const int column : {2, 4, 10, 12, 13, 15, 23, 26, 27, 30, 31, 33, 34})
                row.setText(column, "Křižíkova " + QString::number(random.bounded(100'000)));
            row.setText(35, QString("Jednotka č. %1, byt v budově č. p. 1250 na pozemku p. č. 3180/12").arg(i));
            for (const int column : {3, 16})
                row.setText(column, dateToText(DateDMY::from(QDate(1960, 1, 1).addDays(random.bounded(24'000)))));
            for (const int column : {6, 11})
                row.setNumber(column, random.bounded(150'000.0));
            for (const int column : {0, 1, 5, 7, 8, 9, 14, 17, 18, 19, 20, 21, 22, 24, 25, 28, 29, 32})
                row.setNumber(column, random.bounded(100'000));
        }
        if (!book.save(folder.filePath("byty.xlsx")))
            state.SkipWithError("not saved");
    }
}
BENCHMARK(writeWorkbook)->Unit(benchmark::kMillisecond);
