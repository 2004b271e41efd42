// A batch of photovoltaic reports with their maps from cached tiles, and what its layout alone costs. To see what one
// core does, run it under "taskset -c 0".
#include "cadastre/territory/ruianmanager.h"
#include "datacard/card.h"
#include "documents/layout/layout.h"
#include "documents/word/worddocument.h"
#include "foundation/parallel.h"
#include "reports/solar/fvebatch.h"
#include "support/sample_roofs.h"
#include "support/sample_valuation.h"
#include "support/tile_server.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "windows.h"

#include <QDir>

#include <benchmark/benchmark.h>

namespace {

enum Format { Pdf, Word };

// A hundred houses, each at a place of its own.
class Estate {
public:
    Estate()
    {
        prepareWindows();
        LV_Item &sheet = sample.sheet();
        for (KN_Parcela_Ex &parcel : sheet.Parcely)
            parcel.inSubject = false;
        const auto area = g_RuianManager.FindKU(sheet.KU_Kod);
        for (std::size_t i = 0; i < reports; ++i) {
            KN_Stavba_Ex &house = sheet.Stavby.emplace_back();
            house.IdKN = area->stavby.at(area->stavby.size() - 1 - i).IsKnId;
            house.inSubject = true;
            addRoof(sheet, house.IdKN);
        }
        write(Word); // fills the cache
    }

    bool write(Format format)
    {
        g_Posudek.metodika->Solar.report_format = format;
        Progress2 job;
        writeFveReports(g_Posudek, false, job);
        return job.result == Progress2::Done;
    }

    static constexpr std::size_t reports = 100;

private:
    const TileServer tiles;
    const SampleValuation sample{SampleValuation::Farm};
};

// What all rounds together have written.
benchmark::Counter perMinute(const benchmark::State &state)
{
    return {double(Estate::reports * state.iterations() * 60), benchmark::Counter::kIsRate};
}

} // namespace

static void write(benchmark::State &state, Format format)
{
    Estate estate;
    for (auto _ : state)
        if (!estate.write(format))
            state.SkipWithError("a report is missing");
    state.counters["per_minute"] = perMinute(state);
}
BENCHMARK_CAPTURE(write, pdf, Pdf)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
BENCHMARK_CAPTURE(write, word, Word)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

// With the processes of LibreOffice kept running, or a new one for each document.
static void layOut(benchmark::State &state, bool keepRunning)
{
    const Estate estate;
    const QStringList files = QDir(g_Posudek.folders.exports).entryList({"*.docx"});
    if (std::size_t(files.size()) != Estate::reports)
        return state.SkipWithError("a report is missing");
    for (auto _ : state) {
        const auto office = keepRunning ? std::make_unique<layout::KeepRunning>() : nullptr;
        forEachInParallel(files, [](const QString &file) {
            const QString path = g_Posudek.folders.exports + '/' + file;
            WordDocument(path).exportPdf(path + ".pdf");
        });
    }
    state.counters["per_minute"] = perMinute(state);
}
BENCHMARK_CAPTURE(layOut, kept, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
BENCHMARK_CAPTURE(layOut, anew, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);
