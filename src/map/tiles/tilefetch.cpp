#include "map/tiles/tilefetch.h"

#include "foundation/net/http.h"
#include "map/tiles/noise.h"

#include <QBuffer>

#include <future>

namespace {

constexpr int largestPicture = 4096; // pixels of a side that the servers draw
constexpr qint64 mostTileBytes = 4 << 20;
constexpr int connectSeconds = 15; // a tile is tried again, and reports wait for it

// Null when it didn't come.
struct Fetched {
    QImage picture;
    bool hasConnection = true;

    Download::Result failure() const { return hasConnection ? Download::Failed : Download::NoConnection; }
};

HttpRequest requestFor(const LayerInfo &layer, const QString &url, const std::atomic<int> &stop)
{
    return {.url = url,
            .userAgent = layer.server == MapServer::Flood ? "MerixCORE MAP" : "",
            .connectSeconds = connectSeconds,
            .watch = {&stop}};
}

// A window that is too large is asked for at half its size, and its cells are doubled.
int cellSize(const TileWindow &window)
{
    return std::max(window.TilesX, window.TilesY) * tileSize > largestPicture ? tileSize / 2 : tileSize;
}

Fetched fetchPicture(HttpSession &session, const LayerInfo &layer, const TileWindow &window, const char *source,
                     const std::atomic<int> &stop)
{
    const QSize size = QSize(window.TilesX, window.TilesY) * cellSize(window);
    const geo::Box box = window.box();
    const QString path =
        QString(layer.path)
            .replace("{source}", source)
            .replace("{box}", QString::asprintf("%.2f,%.2f,%.2f,%.2f", box.min.x, box.min.y, box.max.x, box.max.y))
            .replace("{width}", QString::number(size.width()))
            .replace("{height}", QString::number(size.height()));
    const HttpReply reply = session.fetch(requestFor(layer, layer.host() + path, stop));
    return {reply.ok() ? decodeMapPicture(reply.body, size) : QImage(), reply.outcome != HttpReply::NotSent};
}

// Without one of its sources the map would show quiet where there is none.
Fetched fetchNoise(const LayerInfo &layer, const TileWindow &window, const std::atomic<int> &stop)
{
    std::vector<std::future<Fetched>> coming;
    for (const char *source : noiseSources)
        coming.push_back(std::async(std::launch::async, [&, source] {
            HttpSession session;
            return fetchPicture(session, layer, window, source, stop);
        }));
    std::vector<QImage> parts;
    bool hasConnection = false;
    for (auto &part : coming) {
        const Fetched fetched = part.get();
        parts.push_back(fetched.picture);
        hasConnection |= fetched.hasConnection;
    }
    return {std::ranges::any_of(parts, &QImage::isNull) ? QImage() : MergeNoiseParts(parts), hasConnection};
}

bool SplitWmsImage(const QImage &picture, const TileCache &cache, MapLayer layer, const TileWindow &window,
                   const std::atomic<int> &stop)
{
    const int cell = cellSize(window);
    return std::ranges::all_of(window.tiles(), [&](const Tile &tile) {
        if (cache.has(layer, tile))
            return true;
        const QImage part = picture.copy((tile.x - window.TileX) * cell, (tile.y - window.TileY) * cell, cell, cell);
        QBuffer png;
        return !stop && part.scaled(tileSize, tileSize).save(&png, "png") && cache.store(layer, tile, png.data());
    });
}

} // namespace

Download tileDownload(const TileCache &cache, const LayerInfo &layer, const Tile &tile)
{
    const auto run = [cache, &layer, tile](HttpSession &session, const std::atomic<int> &stop) {
        if (cache.has(layer.layer, tile))
            return Download::Arrived;
        const QString path = QString(layer.path)
                                 .replace("{z}", QString::number(tile.zoom))
                                 .replace("{x}", QString::number(tile.x))
                                 .replace("{y}", QString::number(tile.y));
        HttpRequest request = requestFor(layer, layer.host() + path, stop);
        request.sizeLimit = mostTileBytes;
        const HttpReply reply = session.fetch(request);
        if (reply.outcome == HttpReply::NotSent)
            return Download::NoConnection;
        const bool isStored =
            reply.ok() && !decodeMapPicture(reply.body).isNull() && cache.store(layer.layer, tile, reply.body);
        return isStored ? Download::Arrived : Download::Failed;
    };
    return {cache.path(layer.layer, tile), run};
}

Download pictureDownload(const TileCache &cache, const LayerInfo &layer, const TileWindow &window)
{
    const auto run = [cache, &layer, window](HttpSession &session, const std::atomic<int> &stop) {
        if (std::ranges::all_of(window.tiles(), [&](const Tile &tile) { return cache.has(layer.layer, tile); }))
            return Download::Arrived;
        const Fetched fetched = layer.service == LayerInfo::NoiseSources
                                    ? fetchNoise(layer, window, stop)
                                    : fetchPicture(session, layer, window, noiseSources[0], stop);
        if (fetched.picture.isNull())
            return fetched.failure();
        return SplitWmsImage(fetched.picture, cache, layer.layer, window, stop) ? Download::Arrived : Download::Failed;
    };
    const QString first = cache.path(layer.layer, {window.Zoom, window.TileX, window.TileY});
    return {first + QString::asprintf(" %d: %d x %d", int(layer.layer), window.TilesX, window.TilesY), run};
}
