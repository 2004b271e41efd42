// The pane of properties with 10,000 parcels on 200 sheets: how long the user waits for it to be filled, to scroll
// on and to follow its edge.
#include "toolkit/grid/grid.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/propertiespane.h"
#include "windows.h"

#include <benchmark/benchmark.h>

#include <QScrollBar>

namespace {

constexpr quint32 sheetCount = 200, parcelsOfSheet = 50;
constexpr quint32 kindsOfLand[] = {2, 2, 5, 7, 10, 13, 14, 14}; // with short and long names

void fillValuation()
{
    auto &sheets = *g_Posudek.sheets;
    sheets.items.clear();
    for (quint32 number = 0; number < sheetCount; ++number) {
        KN_LV_Ex sheet;
        sheet.KU_Kod = 612952;
        sheet.LV_Cislo = number + 1;
        for (quint32 each = 0; each < parcelsOfSheet; ++each) {
            KN_Parcela_Ex &parcel = sheet.Parcely.emplace_back();
            parcel.IdKN = 1000000 + number * parcelsOfSheet + each;
            parcel.druh_cis = 2;
            parcel.par_cis = 1000 + number * 7 + each / 5;
            parcel.podd_cis = 1 + each % 23;
            parcel.DRUPOZ_KOD = kindsOfLand[each % std::size(kindsOfLand)];
            parcel.inSubject = true;
        }
        sheets.items.push_back(std::make_unique<LV_Item>(sheets.list, std::move(sheet)));
    }
}

class Pane {
public:
    Pane()
    {
        prepareWindows();
        fillValuation();
        view = std::make_unique<LVView>();
        grid = view->findChild<Grid *>();
        view->resize(300, 900);
        paint();
    }
    void paint() { benchmark::DoNotOptimize(view->grab()); }

    std::unique_ptr<LVView> view;
    Grid *grid;
};

void fillAndShow(benchmark::State &state)
{
    Pane pane;
    for (auto _ : state) {
        pane.view->refill();
        pane.paint();
    }
}
BENCHMARK(fillAndShow)->Unit(benchmark::kMillisecond);

void scrollOn(benchmark::State &state)
{
    Pane pane;
    QScrollBar *bar = pane.grid->verticalScrollBar();
    for (auto _ : state) {
        bar->setValue((bar->value() + 700) % bar->maximum());
        pane.paint();
    }
}
BENCHMARK(scrollOn)->Unit(benchmark::kMillisecond);

// One step of dragging the pane's edge, also where most names need two lines.
void dragTheEdge(benchmark::State &state)
{
    state.counters["limit_ms"] = 50;
    Pane pane;
    int step = 0;
    for (auto _ : state) {
        pane.view->resize(int(state.range(0)) + ++step % 40, pane.view->height());
        pane.paint();
    }
}
BENCHMARK(dragTheEdge)->ArgName("width")->Arg(280)->Arg(180)->Unit(benchmark::kMillisecond);

// As on a click on the map.
void showAnotherRow(benchmark::State &state)
{
    Pane pane;
    quint32 parcel = 0;
    for (auto _ : state) {
        parcel = (parcel + 4999) % (sheetCount * parcelsOfSheet);
        pane.view->SelectRow({612952, parcel / parcelsOfSheet + 1, PropertyKind::Parcel, 1000000 + parcel});
        pane.paint();
    }
}
BENCHMARK(showAnotherRow)->Unit(benchmark::kMillisecond);

} // namespace
