// The map's tiles on the disk, such as "KN/17/70800_44500/70812_44518.png" below the map cache's folder. A tile that
// is there counts, however old. Any number of threads and programs may share the cache.
#pragma once

#include "foundation/folders.h"
#include "map/tiles/layers.h"

#include <QDate>
#include <QImage>

#include <atomic>

// The PNG or JPEG picture that the bytes hold; a null image when they hold anything else or one of another size.
QImage decodeMapPicture(const QByteArray &bytes, const QSize &size = {tileSize, tileSize});

struct TileAgeRule {
    quint32 MaxAgeDays = 0; // whole days: with 0 what is younger than 24 hours stays
    QDate CutOffDate = {};  // what was written on that day or earlier goes too
};

struct TileCache {
    // While it is empty the cache holds nothing and takes nothing.
    QString CacheRoot = folders().mapCache;

    // Both are empty without a root and for what is no layer.
    QString GetLayerFolder(MapLayer layer) const;
    QString path(MapLayer layer, const Tile &tile) const;

    bool has(MapLayer layer, const Tile &tile) const;
    // A null image when the tile is missing. A damaged one is deleted, so that it is fetched again.
    QImage load(MapLayer layer, const Tile &tile) const;
    // Nobody ever sees half of the tile.
    bool store(MapLayer layer, const Tile &tile, const QByteArray &bytes) const;

    // In bytes.
    quint64 GetLayerCacheSize(MapLayer layer) const;

    // What can't be deleted is skipped. The walks end once the flag is set.
    void DeleteWindowTiles(MapLayer layer, const TileWindow &window) const;
    void DeleteOldTiles(MapLayer layer, const TileAgeRule &rule, const std::atomic<int> *stop = nullptr) const;
    void DeleteTempFiles(MapLayer layer, const std::atomic<int> *stop = nullptr) const;
};
