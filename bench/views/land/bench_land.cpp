// The land view with 10,000 parcels on 200 sheets, priced sheet by sheet.
#include "analysis/land/cardfilling.h"
#include "largevaluation.h"
#include "valuation/methodology.h"
#include "valuation/prices.h"
#include "views/analysis/land/landview.h"
#include "windows.h"

#include <benchmark/benchmark.h>

namespace {

void prepare()
{
    prepareWindows();
    static const QTemporaryDir place;
    if (g_Posudek.isOpen())
        return;
    createLargeValuation(g_Posudek, place);
    g_Posudek.metodika->ZemedelskePozemky = true;
    g_Posudek.zemedelskeCeny->Metodika = ZemedelskePozemkyCeny::BySheet;
}

void openLandView(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    prepare();
    for (auto _ : state) {
        View_Pozemky view;
        view.resize(1366, 768);
        view.show();
        settleWindows();
    }
}
BENCHMARK(openLandView)->Unit(benchmark::kMillisecond)->UseRealTime();

// As after a coefficient was typed.
void refreshLandView(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    prepare();
    View_Pozemky view;
    view.resize(1366, 768);
    view.show();
    settleWindows();
    for (auto _ : state) {
        view.refresh();
        settleWindows();
    }
}
BENCHMARK(refreshLandView)->Unit(benchmark::kMillisecond)->UseRealTime();

// With all cards still to be made, and none written.
void fillAllCards(benchmark::State &state)
{
    state.counters["limit_ms"] = 1000;
    prepare();
    for (auto _ : state) {
        DKarta_Manager cards;
        fillFarmlandCards(cards, g_Posudek);
    }
}
BENCHMARK(fillAllCards)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
