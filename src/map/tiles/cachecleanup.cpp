#include "map/tiles/cachecleanup.h"

#include "foundation/files.h"

#include <QDeadlineTimer>
#include <QFileInfo>

namespace {

constexpr qint64 secondsBetweenRuns = 5 * 86400;

// Its time tells when the last complete clean-up ended.
QString markerPath(const TileCache &cache)
{
    return cache.CacheRoot + "/CleanMark.txt";
}

bool isDue(const TileCache &cache)
{
    if (!QFileInfo(cache.CacheRoot).isDir())
        return false;
    const QDateTime last = QFileInfo(markerPath(cache)).lastModified();
    return !last.isValid() || last.secsTo(QDateTime::currentDateTime()) >= secondsBetweenRuns;
}

// The day on which the layer was last published anew.
QDate cutOffDate(MapLayer layer)
{
    switch (layer) {
    case MapLayer::Orthophoto: return {2025, 2, 28};
    case MapLayer::TownNoise: return {2025, 3, 20};
    default: return {};
    }
}

std::vector<LayerInfo> oneLayerOfEachFolder()
{
    std::vector<LayerInfo> layers;
    std::ranges::unique_copy(layerTable(), std::back_inserter(layers), {},
                             [](const LayerInfo &info) { return std::string_view(info.folder); });
    return layers;
}

} // namespace

MapCacheCleanup::MapCacheCleanup(std::chrono::milliseconds rest)
    : rest(rest)
{
}

MapCacheCleanup::~MapCacheCleanup()
{
    Stop();
}

bool MapCacheCleanup::start(const TileCache &cache, const Map_Cfg &validity)
{
    Stop();
    if (!isDue(cache))
        return false;
    stopFlag = 0;
    thread.reset(QThread::create([this, cache, validity] { Run(cache, validity); }));
    thread->start(QThread::LowPriority);
    return true;
}

void MapCacheCleanup::Stop()
{
    stopFlag = 1;
    if (thread)
        thread->wait();
    thread.reset();
}

void MapCacheCleanup::Run(const TileCache &cache, const Map_Cfg &validity) const
{
    const std::vector<LayerInfo> layers = oneLayerOfEachFolder();
    for (const LayerInfo &info : layers) {
        cache.DeleteTempFiles(info.layer, &stopFlag);
        if (!restUnlessStopped())
            return;
    }
    for (const LayerInfo &info : layers) {
        cache.DeleteOldTiles(info.layer, {validity.*info.validDays, cutOffDate(info.layer)}, &stopFlag);
        if (!restUnlessStopped())
            return;
    }
    WriteUnicodeTextFile(markerPath(cache), "x");
}

bool MapCacheCleanup::restUnlessStopped() const
{
    constexpr int glance = 20; // ms
    for (const QDeadlineTimer end(rest); !end.hasExpired() && !stopFlag;)
        QThread::msleep(glance);
    return !stopFlag;
}
