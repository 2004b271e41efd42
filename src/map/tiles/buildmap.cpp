#include "map/tiles/buildmap.h"

#include "foundation/failure.h"
#include "map/tiles/tiledownloader.h"

#include <QDeadlineTimer>

#include <map>
#include <thread>

using namespace std::chrono_literals;

namespace {

constexpr int mostTiles = 16; // in a row or a column, whatever the order allows
constexpr double floodOpacity = 0.8, noiseOpacity = 0.6;
constexpr char noAnswer[] = "Mapová služba neodpovídá.", refused[] = "Mapu se nepodařilo stáhnout.";

using Downloaders = std::map<MapLayer, TileDownloader>;

// Empty when all tiles have come, otherwise why they haven't.
QString awaitTiles(const Downloaders &downloaders, const std::atomic<int> *stop, QDeadlineTimer deadline,
                   SilentLayers &silent)
{
    // Maps that are built side by side share OpenStreetMap's two connections, and none must fail for waiting its turn.
    constexpr std::chrono::milliseconds afterLastTile = 10s, glance = 5ms;
    const QDeadlineTimer soon(afterLastTile);
    const auto giveUp = [&](const QString &why) {
        for (const auto &[layer, downloader] : downloaders)
            if (downloader.progress() != TileDownloader::Progress::Finished)
                silent.add(layer, why);
        return why;
    };
    for (int leftBefore = 0;; std::this_thread::sleep_for(glance)) {
        int left = 0;
        bool hopeful = false, failing = false, unreachable = false, connected = true;
        for (const auto &[layer, downloader] : downloaders) {
            const TileDownloader::Progress progress = downloader.progress();
            if (progress != TileDownloader::Progress::Finished && silent.contains(layer))
                return silent.reason(layer);
            hopeful |= progress == TileDownloader::Progress::Running;
            failing |= progress == TileDownloader::Progress::Failing;
            unreachable |= progress == TileDownloader::Progress::Unreachable;
            connected &= downloader.hasConnection();
            left += downloader.downloadsLeft();
        }
        if (stop && *stop)
            return "Stahování mapy bylo přerušeno.";
        if (unreachable)
            return giveUp(noMapConnection);
        if (!hopeful && !failing)
            return {};
        // Who soon refuses a tile costs the next maps no time, and may well have theirs.
        if (!hopeful) {
            const QString why = connected ? refused : noMapConnection;
            return soon.hasExpired() ? giveUp(why) : why;
        }
        if (left < std::exchange(leftBefore, left))
            deadline = std::max(deadline, QDeadlineTimer(afterLastTile));
        if (deadline.hasExpired())
            return giveUp(noAnswer);
    }
}

QString fetchTiles(const MapCanvas &canvas, const TileWindow &window, const std::atomic<int> *stop,
                   const QDeadlineTimer &deadline, SilentLayers &silent)
{
    Downloaders downloaders;
    for (const MapLayer layer : canvas.layers.shownAt(window.Zoom)) {
        TileDownloader &downloader = downloaders.try_emplace(layer, canvas.cache).first->second;
        if (downloader.Request(layer, window) != 0)
            return downloader.refusal();
    }
    return awaitTiles(downloaders, stop, deadline, silent);
}

TileWindow windowFor(const MapOrder &order)
{
    const int startZoom = order.base == MapLayer::Orthophoto ? 20 : 19;
    for (int zoom = startZoom;; --zoom) {
        const TileWindow spanned = TileWindow::spanning(zoom, worldPixels(order.box, zoom));
        if (spanned.TilesX <= order.maxTiles.width() && spanned.TilesY <= order.maxTiles.height())
            return {zoom, spanned.TileX, spanned.TileY, order.maxTiles.width(), order.maxTiles.height()};
        if (zoom <= order.minZoom)
            return spanned;
    }
}

void switchOn(MapLayers &layers, const MapOrder &order)
{
    layers.BaseLayer = order.base;
    layers.KnLayer = true;
    if (order.overlay == MapOverlay::Flood) {
        layers.FloodLayer = true;
        layers.OverlayOpacity = floodOpacity;
    } else if (order.overlay == MapOverlay::Noise) {
        layers.NoiseLayer = true;
        layers.OverlayOpacity = noiseOpacity;
    }
}

} // namespace

void SilentLayers::add(MapLayer layer, const QString &why)
{
    const QMutexLocker lock(&mutex);
    reasons.emplace(layer, why);
}

QString SilentLayers::reason(MapLayer layer) const
{
    const QMutexLocker lock(&mutex);
    const auto known = reasons.find(layer);
    return known == reasons.end() ? QString() : known->second;
}

// For the canvas's own window; what is drawn on it stays.
static bool fetchAndCompose(MapCanvas &canvas, const std::atomic<int> *stop, QString *error,
                            std::chrono::milliseconds patience, SilentLayers *silent)
{
    SilentLayers ofThisMap;
    const QDeadlineTimer deadline(patience);
    QString failure;
    // Composing deletes the damaged tiles that it meets, so they get a second round.
    for (int round = 0; round < 2 && failure.isEmpty(); ++round) {
        failure = fetchTiles(canvas, canvas.window(), stop, deadline, silent ? *silent : ofThisMap);
        if (failure.isEmpty() && canvas.composeFromCache())
            return true;
    }
    return fail(error, failure.isEmpty() ? "Mapu nelze přečíst z disku." : failure);
}

bool fetchAndRender(MapCanvas &canvas, const TileWindow &window, const std::atomic<int> *stop, QString *error,
                    std::chrono::milliseconds patience, SilentLayers *silent)
{
    canvas.setWindow(window);
    return fetchAndCompose(canvas, stop, error, patience, silent);
}

BuiltMap planMap(MapCanvas &canvas, const MapOrder &order)
{
    const geo::Box &box = order.box;
    const QString log =
        QString::asprintf("BuildMap: Podklad: %d, Overlay: %d, Tiles: (%d x %d), BOX: %.10f,%.10f - %.10f,%.10f",
                          int(order.base), int(order.overlay), order.maxTiles.width(), order.maxTiles.height(),
                          box.min.x, box.min.y, box.max.x, box.max.y);
    if (geo::samePlace(box.min, {}) && geo::samePlace(box.max, {}))
        return {BuiltMap::EmptyBox, {}, log + "\r\nERROR (-3) EMPTY BOX"};

    const TileWindow window = windowFor(order);
    if (window.TilesX > mostTiles || window.TilesY > mostTiles)
        return {BuiltMap::TooLarge,
                {},
                log + QString("\r\nERROR (-2) Calculated TilesX %1, TilesY %2").arg(window.TilesX).arg(window.TilesY)};

    const QRect part = worldPixels(box, window.Zoom).translated(-window.pixels().topLeft());
    switchOn(canvas.layers, order);
    if (std::ranges::any_of(canvas.layers.shownAt(window.Zoom),
                            [](MapLayer layer) { return findLayer(layer)->host().isEmpty(); }))
        return {BuiltMap::NoService, part, log + "\r\nERROR (-4) NO SERVICE"};
    canvas.setWindow(window);
    return {BuiltMap::Done, part, log};
}

BuiltMap fillPlannedMap(MapCanvas &canvas, const BuiltMap &plan, const std::atomic<int> *stop, SilentLayers *silent)
{
    QString failure;
    if (plan.result != BuiltMap::Done || fetchAndCompose(canvas, stop, &failure, tilePatience, silent))
        return plan;
    return {failure == noMapConnection ? BuiltMap::Unreachable : BuiltMap::MissingTiles, plan.part,
            plan.log + "\r\nERROR (-1) Timeout\r\n" + failure};
}

BuiltMap BuildMap(MapCanvas &canvas, const MapOrder &order)
{
    return fillPlannedMap(canvas, planMap(canvas, order), order.stop, order.silent);
}
