// Reports as Word documents: writing them, and laying them out in pages.
#include "documents/pdf/pdf.h"
#include "documents/word/worddocument.h"
#include "platform/platform.h"

#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

static const QString templates = "resources/data/Sablony/";

static QString newReport(const QTemporaryDir &folder)
{
    const QString path = folder.filePath("posudek.docx");
    QFile::remove(path);
    QFile::copy(templates + "Sablona.docx", path);
    return path;
}

// A heading, a table of facts and a list of parcels with five cells in each row.
static void appendSection(WordDocument &document, int number, int parcels)
{
    const auto addRow = [](WordTable &table, const QStringList &texts) {
        WordRow &row = table.rows.emplace_back();
        for (const QString &text : texts)
            row.cells += {.paragraphs = {{.text = text, .style = "Tabulka text"}}};
    };
    WordTable facts = {.style = "Tabulka posudku", .widths = {3000, 6600}};
    for (const QString fact : {"místní komunikace", "živičný", "bez závad", "Přístup je možný po celý rok."})
        addRow(facts, {"Komunikace", fact});
    WordTable list = {.style = "Tabulka posudku", .widths = {1400, 2200, 3000, 2000, 1000}};
    for (int parcel = 1; parcel <= parcels; ++parcel)
        addRow(list, {QString("%1/%2").arg(number).arg(parcel), "ostatní plocha, silnice", "Město Žďár nad Sázavou",
                      "nezapsáno", "nízké"});

    document.goToNewParagraphAtEnd();
    document.insertParagraph({.text = QString("Přístup č. %1").arg(number), .style = "Nadpis 3"});
    document.insertTable(facts);
    document.insertParagraph({.text = "Přístupové parcely", .style = "Podnadpis 5"});
    document.insertTable(list);
}

// 200 sections, each with 58 cells, saved.
static void writeReport(benchmark::State &state)
{
    const QTemporaryDir folder;
    for (auto _ : state) {
        WordDocument document(newReport(folder));
        for (int section = 1; section <= 200; ++section)
            appendSection(document, section, 10);
        if (!document.save())
            state.SkipWithError("not saved");
    }
}
BENCHMARK(writeReport)->Unit(benchmark::kMillisecond);

// About 100 pages of tables under 220 headings: the contents table is filled in and a PDF made. Nearly all the time is
// LibreOffice's, which lays the pages out for each of the two.
static void convertReport(benchmark::State &state)
{
    static int none = 0;
    if (!qApp)
        new QCoreApplication(none, nullptr); // which main deletes
    platform::setProgramFolder(PROGRAM_FOLDER);
    const QTemporaryDir folder;
    WordDocument document(newReport(folder));
    document.insertFile(templates + "_Obsah.docx");
    for (int section = 0; section < 200; ++section) {
        if (section % 10 == 0) {
            document.goToNewParagraphAtEnd();
            document.insertParagraph(
                {.text = QString("List vlastnictví č. %1").arg(section + 1), .style = "Nadpis 1", .onNewPage = true});
        }
        appendSection(document, section + 1, 10);
    }
    for (auto _ : state) {
        document.updateContents();
        document.exportPdf(folder.filePath("posudek.pdf"));
    }
    int pages = 0;
    PdfLibraryHolder().LoadFile(folder.filePath("posudek.pdf"), pages);
    state.counters["pages"] = pages;
}
BENCHMARK(convertReport)->Unit(benchmark::kMillisecond)->UseRealTime();
