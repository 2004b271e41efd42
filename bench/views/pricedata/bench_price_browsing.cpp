// How long the user waits in the window of 100,000 price records, painting included.
#include "pricedata/cache.h"
#include "pricedata/loaded.h"
#include "support/price_samples.h"
#include "toolkit/grid/grid.h"
#include "views/pricedata/browsingview.h"
#include "windows.h"

#include <QComboBox>
#include <QKeyEvent>
#include <QPushButton>

#include <benchmark/benchmark.h>

namespace {

void loadRecords()
{
    prepareWindows();
    if (!g_CenoveUdaje.records.empty())
        return;
    KN_CenoveUdaje all;
    for (const KuRow &territory : KU_Table.rows().first(20))
        for (quint32 year = 2014; year < 2024; ++year)
            std::ranges::move(inventedSales({territory.kod, year, 1, 12}, 500).records,
                              std::back_inserter(all.records));
    setLoadedPriceData(std::move(all));
}

struct Window {
    Window()
    {
        view.resize(1400, 850);
        paint();
    }
    void paint() { benchmark::DoNotOptimize(view.grab()); }

    View_CenoveUdajeShow view;
};

void openAndFill(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    loadRecords();
    for (auto _ : state)
        Window();
}

// Everything is ticked, so all records come back: the longest list to sort and show.
void filter(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    loadRecords();
    Window window;
    for (auto _ : state) {
        window.view.findChild<QPushButton *>("c1089")->click();
        window.paint();
    }
    state.counters["shown"] = double(g_CenoveUdajeShown.size());
}

void sortByEachOrderInTurn(benchmark::State &state)
{
    state.counters["limit_ms"] = 100;
    loadRecords();
    Window window;
    auto *orders = window.view.findChild<QComboBox *>("c1376");
    for (auto _ : state) {
        orders->setCurrentIndex((orders->currentIndex() + 1) % orders->count());
        emit orders->activated(orders->currentIndex());
        window.paint();
    }
}

void selectNext(benchmark::State &state)
{
    state.counters["limit_ms"] = 30;
    loadRecords();
    Window window;
    for (auto _ : state) {
        QKeyEvent down(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
        QApplication::sendEvent(window.view.findChild<Grid *>("c1342"), &down);
        window.paint();
    }
}

} // namespace

BENCHMARK(openAndFill)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(filter)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(sortByEachOrderInTurn)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(18);
BENCHMARK(selectNext)->Unit(benchmark::kMillisecond)->UseRealTime();
