// The pledges of 10,000 parcels on 200 sheets.
#include "largevaluation.h"
#include "views/chapters/risks/pledgeview.h"
#include "windows.h"

#include <benchmark/benchmark.h>

namespace {

void openPledgeView(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    prepareWindows();
    static const QTemporaryDir place;
    createLargeValuation(g_Posudek, place);
    for (auto _ : state) {
        View_Insolvence view;
        view.resize(1366, 768);
        view.show();
        settleWindows();
    }
}
BENCHMARK(openPledgeView)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
