// The overview of 10,000 properties on 200 sheets with their legal relations, both states and all 61 columns: how long
// the user waits until he sees it. The counters named "limit_ms" tell what is allowed.
#include "datacard/store/allcards.h"
#include "datacard/store/cardcreation.h"
#include "largevaluation.h"
#include "platform/platform.h"
#include "reports/overviewworkbook.h"
#include "valuation/methodology.h"
#include "views/analysis/overview/overviewgrid.h"
#include "views/analysis/overview/overviewview.h"
#include "windows.h"

#include <benchmark/benchmark.h>

#include <QCheckBox>

namespace {

// The open valuation, for all benchmarks.
struct World {
    World()
    {
        prepareWindows();
        platform::setProgramFolder(PROGRAM_FOLDER);
        createLargeValuation(g_Posudek, place);
        g_Posudek.metodika->CenaSB = true;
        g_Posudek.metodika->soucasna.Porovnavaci_poz = g_Posudek.metodika->soucasna.Vynosova_poz = 1;
        g_DKarty.folder = g_Posudek.folders.dkarty;
        const CardBasis basis(g_Posudek);
        g_Posudek.sheets->ForEachSubjectItem([&](LV_Item &sheet, PropertyKind, auto &property) {
            if (auto *land = CreateMissingCard(g_DKarty, basis, sheet, &property)->template as<DKartaParcela>()) {
                land->NakladovaP.cena_m2 = 12.35;
                land->PorovnavaciP.PlochaZ.cena_m2 = 41.777 + double(property.IdKN % 50);
            }
        });
        RecalculateAll(g_DKarty, basis);
    }
    ~World() { g_Posudek.Close(); }

    QTemporaryDir place;
};

class Window {
public:
    Window()
    {
        static const World world;
        open();
        for (QCheckBox *box : view->findChildren<QCheckBox *>())
            if (!box->isChecked())
                box->click();
        paint();
    }
    void open()
    {
        view = std::make_unique<View_NemPrehled>();
        view->resize(1600, 900);
    }
    void paint() { benchmark::DoNotOptimize(view->grab()); }
    NemPrehled_GridCtrl &grid() { return view->table(); }

    // Each round does that and shows the result.
    void measure(benchmark::State &state, int limit, const std::function<void()> &work)
    {
        for (auto _ : state) {
            work();
            paint();
        }
        state.counters["rows"] = grid().rowCount();
        state.counters["limit_ms"] = limit;
    }

private:
    std::unique_ptr<View_NemPrehled> view;
};

void openAndShow(benchmark::State &state)
{
    Window window;
    window.measure(state, 300, [&] { window.open(); });
}
BENCHMARK(openAndShow)->Unit(benchmark::kMillisecond);

// With the list of texts that the filter offers, and while the rows are sorted by a text. Most of them pass.
void filter(benchmark::State &state)
{
    Window window;
    NemPrehled_GridCtrl &grid = window.grid();
    grid.sortBy(OverviewColumn::Use);
    window.measure(state, 100, [&] {
        const QStringList kinds = grid.textsOf(OverviewColumn::Kind);
        grid.setFilter(OverviewColumn::Kind, std::set(kinds.begin(), kinds.end() - 1));
        emit grid.filtered();
    });
    state.counters["shown"] = double(grid.shownRows().size());
}
BENCHMARK(filter)->Unit(benchmark::kMillisecond);

// As at each keystroke in a card beside the overview, which is sorted by that column; -1 for none.
void followOneCard(benchmark::State &state)
{
    Window window;
    window.grid().sortBy(int(state.range(0)));
    DKartaBase &card = *g_DKarty.all().back();
    window.measure(state, 50, [&] {
        card.CenyRekap.Cena += 1000;
        window.grid().RefreshCardValues(card.IdKN);
    });
}
BENCHMARK(followOneCard)
    ->ArgName("sorted")
    ->Arg(-1)
    ->Arg(OverviewColumn::Kind)
    ->Arg(OverviewColumn::FirstValue)
    ->Unit(benchmark::kMillisecond);

void exportToWorkbook(benchmark::State &state)
{
    Window window;
    QString error;
    for (auto _ : state)
        if (!writeOverviewWorkbook(window.grid().shownProperties(), true, g_Posudek.folders.exports + "/a.xlsx", error))
            state.SkipWithError(qPrintable(error));
}
BENCHMARK(exportToWorkbook)->Unit(benchmark::kMillisecond);

} // namespace
