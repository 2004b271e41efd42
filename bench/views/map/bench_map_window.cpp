// How fast the map's window is at 1920 x 1080, with three layers of tiles and 10,000 valued parcels in sight.
// QT_SCALE_FACTOR=2 measures a fine screen.
#include "foundation/folders.h"
#include "map/layers/mapstate.h"
#include "support/ruian_world.h"
#include "support/tile_server.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/registermatch.h"
#include "views/map/mapview.h"
#include "windows.h"

#include <QElapsedTimer>
#include <QMouseEvent>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

constexpr QSize windowSize(1920, 1080);

// The parcels of an invented area, drawn so close together that they fill the window at zoom 17.
static CUZK_RUIAN_Manager_KU tenThousandParcels()
{
    CUZK_RUIAN_Manager_KU area = RuianWorld{.parcelRows = 100, .buildings = 0}.records(0);
    const auto shrink = [corner = area.ku.box.min](geo::Point &point) {
        point = {corner.x + (point.x - corner.x) * 0.35, corner.y + (point.y - corner.y) * 0.31};
    };
    for (CUZK_RUIAN_Parcela &parcel : area.parcely) {
        shrink(parcel.Pos);
        std::ranges::for_each(parcel.Poly.outer, shrink);
    }
    return area;
}

namespace {

struct Scene {
    Scene()
    {
        const CUZK_RUIAN_Manager_KU area = tenThousandParcels();
        RuianWorld().writeArea(territories.path(), area);
        g_RuianManager.setup(territories.path(), {});
        g_RuianManager.provideKU(area.KOD, ForValuation);
        LV_Item &sheet = *g_Posudek.sheets->items.emplace_back(std::make_unique<LV_Item>(g_Posudek.sheets->list));
        sheet.KU_Kod = area.KOD;
        for (const CUZK_RUIAN_Parcela &parcel : area.parcely) {
            sheet.Parcely.emplace_back().IdKN = parcel.Id;
            sheet.Parcely.back().inSubject = true;
        }
        box = sheet.allBox = GetLVBox(sheet, false);
        folders().mapCache = tiles.path();
        g_MapState.base_map = MapLayer::Orthophoto;
        g_MapState.flood = true;
        open(); // fills the cache
    }

    std::unique_ptr<ViewMap2> open()
    {
        g_MapState.centerOn(box);
        auto window = std::make_unique<ViewMap2>(commands);
        window->resize(windowSize);
        window->show();
        while (!window->liveMap().shown().complete())
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        window->repaint();
        return window;
    }

    void check(benchmark::State &state, const ViewMap2 &window) const
    {
        if (!window.viewport().showsWell(box) || window.liveMap().shown().counts.size() != 3)
            state.SkipWithError("parcels or layers are missing");
    }

    QTemporaryDir territories, tiles;
    TileServer server;
    Commands commands;
    geo::Box box;
};

} // namespace

static Scene &scene()
{
    prepareWindows();
    static Scene scene;
    return scene;
}

// From the mouse's move to the painted frame, with all that the window's thread does when the view leaves its tiles.
static void panFrame(benchmark::State &state)
{
    state.counters["limit_ms"] = 8;
    const std::unique_ptr<ViewMap2> window = scene().open();
    scene().check(state, *window);
    const auto mouse = [&window](QEvent::Type type, int x) {
        QMouseEvent event(type, QPoint(x, 500), QPoint(x, 500), Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(window.get(), &event);
    };
    constexpr int step = 16, steps = 2 * tileSize / step;
    mouse(QEvent::MouseButtonPress, steps * step);
    int frame = 0;
    std::vector<double> times;
    for (auto _ : state) {
        QElapsedTimer timer;
        timer.start();
        mouse(QEvent::MouseMove, std::abs(++frame % (2 * steps) - steps) * step);
        QCoreApplication::processEvents();
        times.push_back(double(timer.nsecsElapsed()) / 1e6);
    }
    std::ranges::sort(times);
    state.counters["ms_of_slowest_1%"] = times[times.size() * 99 / 100];
}
BENCHMARK(panFrame)->UseRealTime()->Unit(benchmark::kMillisecond);

// From opening the window to its finished picture, with no tile decoded beforehand.
static void wholeRedraw(benchmark::State &state)
{
    state.counters["limit_ms"] = 250;
    Scene &shown = scene();
    for (auto _ : state)
        shown.check(state, *shown.open());
}
BENCHMARK(wholeRedraw)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond);
