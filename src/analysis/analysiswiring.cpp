#include "analysis/analysiswiring.h"

#include "analysis/analyses.h"
#include "datacard/cardstore.h"
#include "valuation/open/loadjob.h"

using UnusedRows = Analyzy::UnusedRows;

static void evaluateBoth(PosudekData &valuation, UnusedRows unused)
{
    g_Analyzy.EvaluatePorovnavaci(valuation, g_DKarty, unused);
    g_Analyzy.EvaluateVynosova(valuation, g_DKarty, unused);
}

// The files are read when the valuation is opened. A later loading, of new sheets, finds all in memory.
static void readAnalyses(LoadRun &run)
{
    if (!g_Analyzy.folder.isEmpty())
        return;
    Analyzy read;
    if (const QStringList unreadable = read.readFiles(run.valuation.folders.analyzy); !unreadable.isEmpty()) {
        run.log(Analyzy::unreadableText(unreadable));
        run.fail(Analyzy::unreadableText(unreadable));
    }
    run.handOver([&read](PosudekData &valuation) { g_Analyzy.adopt(read, valuation); });
}

static void evaluateAnalyses(LoadRun &run)
{
    // A category may only seem unused, because its card or comparable could not be read this time.
    const UnusedRows unused = run.failures().isEmpty() ? UnusedRows::Go : UnusedRows::Stay;
    run.handOver([unused](PosudekData &valuation) { evaluateBoth(valuation, unused); });
    notices::post(Notice::AnalysesChanged);
}

static void recalculate(UnusedRows unused)
{
    if (!g_Posudek.isOpen()) // posted before it was closed
        return;
    evaluateBoth(g_Posudek, unused);
    notices::send(Notice::CardsRecalculate);
}

void connectAnalyses(QObject *owner)
{
    loadSteps().add(780, "analyses", readAnalyses); // the cards ask which prices come from them
    // Not before the cards: a row whose category nothing uses would go, with the appraiser's text.
    loadSteps().add(820, "evaluations", evaluateAnalyses);

    ValuationSteps &steps = valuationSteps();
    const auto forget = [](PosudekData &) { g_Analyzy.Clear(); };
    steps.opening.add(200, "analyses", forget);
    steps.saving.add(400, "analyses",
                     [](PosudekData &valuation, ChangedFiles &files) { g_Analyzy.addChanged(valuation, files); });
    steps.closing.add(400, "analyses", forget);

    notices::receive(Notice::AnalysesRecalculate, owner, [] { recalculate(UnusedRows::Go); });
    // A method that is switched on prices its cards at once, and a stray click costs no text.
    notices::receive(Notice::CardMethodsChanged, owner, [] {
        recalculate(UnusedRows::Stay);
        notices::post(Notice::AnalysesChanged);
    });
}

void postAnalysesChanged(const QObject *sender)
{
    notices::post(Notice::AnalysesRecalculate);
    notices::post(Notice::AnalysesChanged, {.sender = sender});
}
