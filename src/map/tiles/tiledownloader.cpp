#include "map/tiles/tiledownloader.h"

#include "foundation/files.h"
#include "map/tiles/tilefetch.h"

#include <QDir>
#include <QFileInfo>

TileDownloader::TileDownloader(TileCache cache, std::function<void()> arrived)
    : cache(std::move(cache))
    , arrived(std::move(arrived))
{
}

TileDownloader::~TileDownloader()
{
    if (queue)
        queue->withdraw(this);
}

int TileDownloader::Request(MapLayer layer, const TileWindow &window)
{
    if (request != std::pair(layer, window)) {
        request = {layer, window};
        const LayerInfo *info = findLayer(layer);
        whyRefused = obstacle(info, window);
        DownloadQueue *next = whyRefused.isEmpty() ? &DownloadQueue::of(info->server) : nullptr;
        if (queue && queue != next)
            queue->withdraw(this);
        queue = next;
        CheckTiles();
    }
    return queue ? 0 : -1;
}

QString TileDownloader::obstacle(const LayerInfo *info, const TileWindow &window) const
{
    if (!info || window.Zoom > info->maxZoom)
        return "Mapa v tomto zvětšení neexistuje.";
    if (window.TilesX > maxTiles || window.TilesY > maxTiles)
        return "Výřez mapy je příliš velký.";
    if (info->host().isEmpty())
        return "Adresa mapové služby není nastavena.";
    if (!QFileInfo(cache.CacheRoot).isDir())
        return "Adresář pro mapy neexistuje.";
    const QString folder = cache.GetLayerFolder(info->layer) + '/' + QString::number(window.Zoom);
    if (CreateFolderPath(folder) != 0)
        return "Nelze vytvořit adresář " + QDir::toNativeSeparators(folder);
    return {};
}

TileCounts TileDownloader::CheckTiles()
{
    if (!request)
        return {};
    const MapLayer layer = request->first;
    const TileWindow &window = request->second;
    if (!queue)
        return {.total = window.TilesX * window.TilesY};
    std::vector<Tile> missing = window.tiles();
    const int total = int(missing.size());
    const int present = int(std::erase_if(missing, [&](const Tile &tile) { return cache.has(layer, tile); }));

    const LayerInfo &info = *findLayer(layer);
    DownloadQueue::Order order{.oneAtATime = info.service != LayerInfo::Tiles, .arrived = arrived};
    if (info.service == LayerInfo::Tiles) {
        // People look at the middle first.
        const QPoint middle = QRect(QPoint(), window.pixels().size()).center();
        std::ranges::stable_sort(
            missing, {}, [&](const Tile &tile) { return (window.cell(tile).center() - middle).manhattanLength(); });
        for (const Tile &tile : missing)
            order.downloads.push_back(tileDownload(cache, info, tile));
    } else if (!missing.empty()) {
        order.downloads.push_back(pictureDownload(cache, info, window.withinWorld()));
    }
    queue->place(this, std::move(order));
    return {total, present};
}

TileDownloader::Progress TileDownloader::progress() const
{
    constexpr int attempts = 3;
    if (!queue)
        return Progress::Failing;
    const DownloadQueue::Outstanding left = queue->outstanding(this);
    if (left.downloads == 0)
        return Progress::Finished;
    if (left.isUnreachable)
        return Progress::Unreachable;
    return left.failures < attempts ? Progress::Running : Progress::Failing;
}

bool TileDownloader::hasConnection() const
{
    return !queue || queue->outstanding(this).hasConnection;
}

int TileDownloader::downloadsLeft() const
{
    return queue ? queue->outstanding(this).downloads : 0;
}
