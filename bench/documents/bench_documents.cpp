// Reports as Word documents: writing them, and laying them out in pages.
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

// 200 sections, each with 50 typed cells, saved.
static void writeReport(benchmark::State &state)
{
    const QTemporaryDir folder;
    for (auto _ : state) {
        WordDocument document(newReport(folder));
        for (int section = 0; section < 200; ++section) {
            document.goToEnd();
            document.insertFile(templates + "_pristup.docx");
            document.goToNextTable();
            document.goToNextTable();
            for (int i = 0; i < 4; ++i)
                document.nextCell();
            for (int cell = 0; cell < 50; ++cell) {
                document.nextCell();
                document.type("ostatní plocha");
            }
        }
        if (!document.save())
            state.SkipWithError("not saved");
    }
}
BENCHMARK(writeReport)->Unit(benchmark::kMillisecond);

// 100 pages with 100 chapters: the contents table is filled in and a PDF made.
static void convertReport(benchmark::State &state)
{
    static int none = 0;
    const QCoreApplication application(none, nullptr);
    platform::setProgramFolder(PROGRAM_FOLDER);
    const QTemporaryDir folder;
    WordDocument document(newReport(folder));
    document.insertFile(templates + "_Obsah.docx");
    for (int chapter = 0; chapter < 98; ++chapter) {
        document.goToEnd();
        document.insertPageBreak();
        document.setStyle("Nadpis 1");
        document.type(QString("Kapitola %1").arg(chapter));
        for (int paragraph = 0; paragraph < 7; ++paragraph) {
            document.newParagraph();
            document.type(QString("Předmětem ocenění je pozemek se stavbou rodinného domu. ").repeated(9));
        }
    }
    for (auto _ : state) {
        document.updateContents();
        document.exportPdf(folder.filePath("posudek.pdf"));
    }
}
BENCHMARK(convertReport)->Unit(benchmark::kMillisecond)->UseRealTime();
