// Whole reports with their maps from cached tiles, 400 for the farm: written without the layout, then laid out, beside
// what LibreOffice alone needs to convert the same file.
#include "analysis/analyses.h"
#include "documents/pdf/pdf.h"
#include "documents/word/wordautomation.h"
#include "platform/platform.h"
#include "reports/typesetter.h"
#include "reports/whole/reportwriter.h"
#include "support/sample_valuation.h"
#include "support/tile_server.h"
#include "windows.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QProcess>

#include <benchmark/benchmark.h>

static bool writeWithoutLayout()
{
    const WordOutput output = reportOutput(g_Posudek, g_DKarty, g_Analyzy);
    Progress2 job;
    Report report(job);
    output.write(report);
    WordDocument document(reportTemplate(), output.path);
    return Typesetter(report, document, job).run() && document.save();
}

static void write(benchmark::State &state, SampleValuation::Kind kind)
{
    prepareWindows();
    const SampleValuation sample(kind);
    const TileServer tiles;
    prepareReport(g_Posudek);
    writeWithoutLayout(); // fills the cache
    for (auto _ : state)
        if (!writeWithoutLayout())
            state.SkipWithError("not whole");
    state.counters["limit_ms"] = kind == SampleValuation::House ? 1000 : 15'000;
    state.counters["pictures"] =
        double(WordDocument(reportPath(g_Posudek)).plainText().count(QChar::ObjectReplacementCharacter));
    state.counters["MB"] = double(QFileInfo(reportPath(g_Posudek)).size()) / 1e6;
}
BENCHMARK_CAPTURE(write, house, SampleValuation::House)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK_CAPTURE(write, farm, SampleValuation::Farm)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

static double secondsOf(const std::function<void()> &work)
{
    QElapsedTimer clock;
    clock.start();
    work();
    return double(clock.elapsed()) / 1000;
}

static void layOut(benchmark::State &state, SampleValuation::Kind kind)
{
    prepareWindows();
    const SampleValuation sample(kind);
    const TileServer tiles;
    prepareReport(g_Posudek);
    writeWithoutLayout();
    const QString path = reportPath(g_Posudek), pdf = sample.place.filePath("posudek.pdf");
    const auto convertAlone = [&](const QString &file) {
        QProcess office;
        office.start(platform::officeFolder() + "/soffice",
                     {"-env:UserInstallation=file://" + sample.place.filePath("profil"), "--headless", "--convert-to",
                      "pdf", "--outdir", sample.place.path(), file});
        if (!office.waitForFinished(-1) || !QFile::remove(sample.place.filePath(QFileInfo(file).baseName() + ".pdf")))
            state.SkipWithError("LibreOffice has made no PDF");
    };
    convertAlone(reportTemplate()); // its first start sets up a profile
    for (auto _ : state) {
        WordDocument document(path);
        const double contents = secondsOf([&] { document.updateContents(); });
        document.save();
        const double whole = secondsOf([&] { WordDocument(path).exportPdf(pdf); });
        const double alone = secondsOf([&] { convertAlone(path); });
        state.counters = {{"alone_s", alone},
                          {"contents_times_alone", contents / alone},
                          {"contents_times_alone_limit", 1.5},
                          {"pdf_times_alone", whole / alone},
                          {"pdf_times_alone_limit", 1.5}};
    }
    int pages = 0;
    PdfLibraryHolder().LoadFile(pdf, pages);
    state.counters["pages"] = pages;
}
BENCHMARK_CAPTURE(layOut, house, SampleValuation::House)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
BENCHMARK_CAPTURE(layOut, farm, SampleValuation::Farm)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
