// How fast maps are drawn: a window of 1920 x 1080 with three layers, at 100 and 200 %, and pictures for reports.
// The limits hold at 100 %.
#include "map/tiles/buildmap.h"
#include "map/tiles/livemap.h"
#include "support/tile_server.h"
#include "windows.h"

#include <QEventLoop>
#include <QPainter>
#include <QRandomGenerator>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

constexpr int zoom = 17;
constexpr QRect view(70812 * tileSize, 44518 * tileSize, 1920, 1080);
constexpr MapLayers threeLayers{.BaseLayer = MapLayer::Orthophoto, .KnLayer = true, .FloodLayer = true};

// Filled by real downloads from the invented town.
static const TileCache &fullCache()
{
    prepareWindows();
    static const QTemporaryDir folder;
    static const TileServer server;
    static const TileCache cache = [] {
        MapCanvas canvas;
        canvas.cache = {folder.path()};
        canvas.layers = threeLayers;
        fetchAndRender(canvas, TileWindow::around(zoom, view.adjusted(0, 0, 2 * tileSize, 0)));
        return canvas.cache;
    }();
    return cache;
}

// They cover the view and have eight corners each, askew as real ones are.
static std::vector<geo::Polygon> tenThousandParcels()
{
    constexpr int columns = 125, rows = 80;
    constexpr QPointF corners[] = {{0, 0}, {0.5, 0}, {1, 0}, {1, 0.5}, {1, 1}, {0.5, 1}, {0, 1}, {0, 0.5}};
    QRandomGenerator dice(1);
    std::vector<geo::Polygon> parcels(columns * rows);
    for (int i = 0; i < columns * rows; ++i) {
        geo::Ring &ring = parcels[i].outer;
        for (const QPointF &corner : corners) {
            const QPointF place = QPointF(i % columns, i / columns) + corner;
            const QPoint pixel(int(place.x() * view.width() / columns) + dice.bounded(-2, 3),
                               int(place.y() * view.height() / rows) + dice.bounded(-2, 3));
            ring.push_back(worldPoint(view.topLeft() + pixel, zoom));
        }
        ring.push_back(ring.front());
    }
    return parcels;
}

static MapCanvas canvasWithParcels(const QRect &shown, const ShapeStyle &style)
{
    static const std::vector<geo::Polygon> parcels = tenThousandParcels();
    MapCanvas canvas;
    canvas.cache = fullCache();
    canvas.layers = threeLayers;
    canvas.setWindow(TileWindow::around(zoom, shown));
    for (const geo::Polygon &parcel : parcels)
        canvas.DrawPolygon(parcel, {}, style);
    return canvas;
}

constexpr ShapeStyle soldParcel{0xFF0000FF, 1, Fill::Light}, valuedParcel{0xFFFF0000, 4, Fill::BackwardHatch};

static void showAndWait(benchmark::State &state, LiveMap &map, const ShapeStyle &style)
{
    QEventLoop loop;
    QObject::connect(&map, &LiveMap::changed, &loop, &QEventLoop::quit);
    map.show(canvasWithParcels(view, style), state.range(0) / 100.0);
    loop.exec();
    if (!map.shown().complete() || map.shown().counts.size() != 3)
        state.SkipWithError("tiles are missing");
}

// All that the window's thread does, with the new canvas whenever the view has left its tiles.
static void panFrame(benchmark::State &state)
{
    if (state.range(0) == 100)
        state.counters["limit_ms"] = 8;
    fullCache();
    LiveMap map;
    showAndWait(state, map, soldParcel);
    const double ratio = state.range(0) / 100.0;
    QImage screen(view.size() * ratio, QImage::Format_RGB32);
    screen.setDevicePixelRatio(ratio);
    screen.fill(Qt::white);
    TileWindow window = TileWindow::around(zoom, view);
    int frame = 0;
    for (auto _ : state) {
        constexpr int step = 16, steps = 2 * tileSize / step;
        const QRect moved = view.translated(std::abs(++frame % (2 * steps) - steps) * step, 0);
        if (std::exchange(window, TileWindow::around(zoom, moved)) != TileWindow::around(zoom, moved))
            map.show(canvasWithParcels(moved, soldParcel), ratio);
        QCoreApplication::processEvents();
        QPainter painter(&screen);
        map.paint(painter, zoom, moved);
        map.paintCaptions(painter, {QPoint(), view.size()});
    }
}
BENCHMARK(panFrame)->ArgName("percent")->Arg(100)->Arg(200)->UseRealTime()->Unit(benchmark::kMillisecond);

// The time that people wait, and beside it the work of all threads together.
static void onAllCores(benchmark::internal::Benchmark *measured)
{
    measured->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond);
}

// From the disk to the finished picture, with no tile decoded beforehand.
static void wholeRedraw(benchmark::State &state)
{
    if (state.range(0) == 100)
        state.counters["limit_ms"] = 250;
    fullCache();
    for (auto _ : state) {
        LiveMap map;
        showAndWait(state, map, state.range(1) ? valuedParcel : soldParcel);
    }
}
BENCHMARK(wholeRedraw)->ArgNames({"percent", "hatched"})->ArgsProduct({{100, 200}, {0, 1}})->Apply(onAllCores);

static void staticPicture(benchmark::State &state, const char *mimeType)
{
    if (mimeType == std::string_view("image/jpeg"))
        state.counters["limit_ms"] = 200;
    const QTemporaryDir folder;
    const TileWindow window{zoom, view.x() / tileSize, view.y() / tileSize, 6, 5};
    const QRect pixels = window.pixels().adjusted(2, 2, -2, -2);
    const geo::Box box{worldPoint(pixels.bottomLeft(), zoom), worldPoint(pixels.topRight(), zoom)};
    fullCache();
    for (auto _ : state) {
        MapCanvas canvas;
        canvas.cache = fullCache();
        const BuiltMap map = BuildMap(canvas, {.base = MapLayer::Orthophoto, .overlay = MapOverlay::Flood, .box = box});
        canvas.drawScaleBar(map.part);
        canvas.drawAttribution(map.part);
        if (canvas.window() != window || canvas.SaveImage(map.part, folder.filePath("map"), mimeType) != 0)
            state.SkipWithError("no picture");
    }
}
BENCHMARK_CAPTURE(staticPicture, jpeg, "image/jpeg")->Apply(onAllCores);
BENCHMARK_CAPTURE(staticPicture, png, "image/png")->Apply(onAllCores);
