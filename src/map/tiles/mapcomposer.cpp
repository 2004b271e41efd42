#include "map/tiles/mapcomposer.h"

#include <QCache>
#include <QPainter>

using namespace std::chrono_literals;

namespace {

// Closer than this a window shows only the floods and noise that the cache has.
constexpr int lastZoomOfOverlays = 19;

// The tiles of a moving window: its downloaders, and the tiles that were decoded lately.
class TileSupply {
public:
    explicit TileSupply(std::function<void()> arrived)
        : arrived(std::move(arrived))
    {
    }

    ComposedMap compose(MapCanvas &canvas, double pixelRatio)
    {
        if (canvas.cache.CacheRoot != cache.CacheRoot)
            forget();
        cache = canvas.cache;
        ComposedMap map{.window = canvas.window()};
        const std::vector<MapLayer> layers = canvas.layers.shownAt(map.window.Zoom);
        request(layers, map);

        // Enough for this window and the one before.
        decoded.setMaxCost(2 * qsizetype(layers.size() * map.window.tiles().size()));
        std::map<MapLayer, std::atomic<int>> shown;
        for (const MapLayer layer : layers)
            shown[layer] = 0;
        canvas.compose([&](MapLayer layer, const Tile &tile) {
            const QImage picture = load(layer, tile);
            shown.at(layer) += !picture.isNull();
            return picture.isNull() && layer == canvas.layers.BaseLayer ? standIn(layer, tile) : picture;
        });
        for (auto &[layer, count] : map.counts) {
            // A tile that was on the disk has turned out damaged.
            if (shown[layer] < count.present)
                downloaders.at(layer).CheckTiles();
            count.present = shown[layer];
        }
        map.picture = canvas.picture({QPoint(), map.window.pixels().size()}, pixelRatio);
        return map;
    }

    void forget()
    {
        downloaders.clear();
        decoded.clear();
    }

    bool isWaiting() const
    {
        return std::ranges::any_of(downloaders, [](const auto &layer) { return layer.second.downloadsLeft() > 0; });
    }
    bool isUnreachable() const
    {
        return std::ranges::any_of(downloaders, [](const auto &layer) {
            return layer.second.progress() == TileDownloader::Progress::Unreachable;
        });
    }

private:
    void request(std::vector<MapLayer> layers, ComposedMap &map)
    {
        if (map.window.Zoom > lastZoomOfOverlays)
            std::erase_if(layers, isTranslucent);
        std::erase_if(downloaders,
                      [&layers](const auto &entry) { return std::ranges::count(layers, entry.first) == 0; });
        for (const MapLayer layer : layers) {
            TileDownloader &downloader = downloaders.try_emplace(layer, cache, arrived).first->second;
            if (downloader.Request(layer, map.window) == 0)
                map.counts[layer] = downloader.CheckTiles();
            else
                map.problem = downloader.refusal();
        }
    }

    QImage load(MapLayer layer, const Tile &tile)
    {
        const QString path = cache.path(layer, tile);
        std::unique_lock lock(decodedMutex);
        if (const QImage *known = decoded.object(path))
            return *known;
        lock.unlock();
        const QImage picture = cache.load(layer, tile);
        lock.lock();
        if (!picture.isNull())
            decoded.insert(path, new QImage(picture));
        return picture;
    }

    // The same place from the zooms around, so that zooming doesn't flash grey.
    QImage standIn(MapLayer layer, const Tile &tile)
    {
        QImage picture(tileSize, tileSize, QImage::Format_RGB32);
        picture.fill(MapCanvas::missingColour);
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(picture.rect(), partOfCoarser(layer, tile));
        const TileWindow finer{tile.zoom + 1, 2 * tile.x, 2 * tile.y, 2, 2};
        painter.scale(0.5, 0.5);
        for (const Tile &quarter : finer.tiles())
            painter.drawImage(finer.cell(quarter), load(layer, quarter));
        return picture;
    }

    QImage partOfCoarser(MapLayer layer, const Tile &tile)
    {
        constexpr int mostLevels = 3;
        for (int levels = 1; levels <= std::min(mostLevels, tile.zoom); ++levels) {
            const int parts = 1 << levels, size = tileSize / parts;
            const QImage coarse = load(layer, {tile.zoom - levels, tile.x / parts, tile.y / parts});
            if (!coarse.isNull())
                return coarse.copy(tile.x % parts * size, tile.y % parts * size, size, size);
        }
        return {};
    }

    std::function<void()> arrived;
    TileCache cache{QString()};
    std::map<MapLayer, TileDownloader> downloaders;
    QCache<QString, QImage> decoded;
    std::mutex decodedMutex; // the rows of a mosaic are composed side by side
};

} // namespace

bool ComposedMap::complete() const
{
    return !picture.isNull() && std::ranges::all_of(counts, [](const auto &layer) { return layer.second.complete(); });
}

MapComposer::MapComposer(std::function<void()> finished)
    : finished(std::move(finished))
    , thread(&MapComposer::run, this)
{
}

MapComposer::~MapComposer()
{
    set(ending);
    thread.join();
}

void MapComposer::compose(MapCanvas canvas, double pixelRatio)
{
    const std::lock_guard lock(mutex);
    next = {std::move(canvas), pixelRatio};
    wake.notify_one();
}

void MapComposer::reload()
{
    set(reloadWanted);
}

bool MapComposer::exchange(ComposedMap &map)
{
    std::unique_lock lock(mutex);
    std::optional<ComposedMap> newest = std::exchange(result, {});
    lock.unlock();
    if (newest)
        map = std::move(*newest);
    return newest.has_value();
}

void MapComposer::set(bool &flag)
{
    const std::lock_guard lock(mutex);
    flag = true;
    wake.notify_one();
}

void MapComposer::run()
{
    // Tiles come in swarms, and a picture for each one would only keep a core busy.
    using Clock = std::chrono::steady_clock;
    constexpr auto gathering = 40ms;
    TileSupply supply([this] { set(tilesArrived); });
    const auto isUrgent = [this] { return ending || next || reloadWanted; };
    std::optional<Scene> scene;
    bool isUnreachable = false; // as the last picture says
    for (;;) {
        // Tiles tell that they have come, but nothing tells that their server can't be reached.
        const Clock::duration patience = supply.isWaiting() ? 1s : 1h;
        std::unique_lock lock(mutex);
        if (!wake.wait_for(lock, patience, [&] { return isUrgent() || tilesArrived; })) {
            lock.unlock(); // the downloads have a lock of their own, under which they call this thread
            if (supply.isUnreachable() == isUnreachable)
                continue;
            lock.lock();
        }
        wake.wait_for(lock, gathering, isUrgent);
        if (ending)
            return;
        std::optional<Scene> newer = std::exchange(next, {});
        const bool reloading = std::exchange(reloadWanted, false);
        tilesArrived = false;
        lock.unlock();

        if (reloading)
            supply.forget();
        if (newer)
            scene = std::move(newer);
        if (!scene)
            continue;
        std::optional<ComposedMap> map = supply.compose(scene->canvas, scene->pixelRatio);
        isUnreachable = supply.isUnreachable();
        if (isUnreachable && map->problem.isEmpty())
            map->problem = noMapConnection;
        lock.lock();
        result.swap(map);
        lock.unlock();
        finished();
    }
}
