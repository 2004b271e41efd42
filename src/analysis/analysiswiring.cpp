#include "analysis/analysiswiring.h"

#include "analysis/analyses.h"
#include "analysis/land/cardfilling.h"
#include "datacard/store/cardstore.h"
#include "valuation/open/loadjob.h"

static void evaluateBoth(PosudekData &valuation)
{
    g_Analyzy.EvaluatePorovnavaci(valuation, g_DKarty);
    g_Analyzy.EvaluateVynosova(valuation, g_DKarty);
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
    run.handOver([&read](PosudekData &valuation) {
        g_Analyzy.adopt(read, valuation);
        evaluateBoth(valuation); // a price counts by its comparables, whose number no file holds
    });
}

static void evaluateAnalyses(LoadRun &run)
{
    run.handOver(evaluateBoth);
    notices::post(Notice::AnalysesChanged);
}

// Filling cards stays the appraiser's step, but one report must not price the same land in two ways unseen.
static void tellOfUnfilledFarmland(LoadRun &run)
{
    run.handOver([&run](PosudekData &valuation) {
        if (const QStringList lines = unfilledFarmland(g_DKarty, valuation); !lines.isEmpty())
            run.tell(
                QString("Zemědělské pozemky, které se na rozdíl od ostatních neoceňují podle třídy ochrany:\r\n"
                        "  %1\r\n"
                        "  Ceny jim nastaví tlačítko \"Vyplnit datové karty zem. pozemků\" v Přehledu pozemků.\r\n")
                    .arg(lines.join("\r\n  ")));
    });
}

static void recalculate()
{
    if (!g_Posudek.isOpen()) // posted before it was closed
        return;
    evaluateBoth(g_Posudek);
    notices::send(Notice::CardsRecalculate);
}

void connectAnalyses(QObject *owner)
{
    loadSteps().add(780, "analyses", readAnalyses); // the cards ask which prices come from them
    // Not before the cards, which tell what categories are used.
    loadSteps().add(820, "evaluations", evaluateAnalyses);
    loadSteps().add(860, "farmland", tellOfUnfilledFarmland); // once it is known which analysis has which price

    ValuationSteps &steps = valuationSteps();
    const auto forget = [](PosudekData &) { g_Analyzy.Clear(); };
    steps.opening.add(200, "analyses", forget);
    steps.saving.add(400, "analyses",
                     [](PosudekData &valuation, ChangedFiles &files) { g_Analyzy.addChanged(valuation, files); });
    steps.closing.add(400, "analyses", forget);

    notices::receive(Notice::AnalysesRecalculate, owner, [] { recalculate(); });
    // A method that is switched on prices its cards at once.
    notices::receive(Notice::CardMethodsChanged, owner, [] {
        recalculate();
        notices::post(Notice::AnalysesChanged);
    });
}

void postAnalysesChanged(const QObject *sender)
{
    notices::post(Notice::AnalysesRecalculate);
    notices::post(Notice::AnalysesChanged, {.sender = sender});
}
