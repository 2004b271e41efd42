// The land view with 10,000 parcels on 200 sheets, priced sheet by sheet.
#include "analysis/land/cardfilling.h"
#include "largevaluation.h"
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
    g_Posudek.metodika.ZemedelskePozemky = true;
    g_Posudek.zemedelskeCeny.Metodika = ZemedelskePozemkyCeny::BySheet;
}

// Aim: under 0.3 s.
void OpenLandView(benchmark::State &state)
{
    prepare();
    for (auto _ : state) {
        View_Pozemky view;
        view.resize(1366, 768);
        benchmark::DoNotOptimize(view.grab());
    }
}
BENCHMARK(OpenLandView)->Unit(benchmark::kMillisecond)->UseRealTime();

// As after a coefficient was typed. Aim: under 0.1 s.
void RefreshLandView(benchmark::State &state)
{
    prepare();
    View_Pozemky view;
    view.resize(1366, 768);
    view.show();
    for (auto _ : state) {
        view.refresh();
        benchmark::DoNotOptimize(view.grab());
    }
}
BENCHMARK(RefreshLandView)->Unit(benchmark::kMillisecond)->UseRealTime();

// With all cards still to be made, and none written. Aim: under 1 s.
void FillFarmlandCards(benchmark::State &state)
{
    prepare();
    for (auto _ : state) {
        DKarta_Manager cards;
        fillFarmlandCards(cards, g_Posudek);
    }
}
BENCHMARK(FillFarmlandCards)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
