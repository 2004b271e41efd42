// An empty cache of tiles, and ways to fill it and to wait for it.
#pragma once

#include "foundation/files.h"
#include "map/tiles/tilecache.h"

#include <QBuffer>
#include <QTemporaryDir>
#include <QTest>

#include <gmock/gmock.h>

inline QImage plainPicture(QRgb colour, const QSize &size = {tileSize, tileSize})
{
    QImage picture(size, QImage::Format_ARGB32);
    picture.fill(colour);
    return picture;
}

template <class Condition> bool eventually(Condition condition)
{
    return QTest::qWaitFor(condition, 120'000);
}

struct CacheFixture : testing::Test {
    static constexpr TileWindow town{17, 70812, 44518, 2, 2};
    static constexpr Tile corner{17, 70812, 44518};

    QTemporaryDir folder;
    TileCache cache{folder.path()};

    void fill(MapLayer layer, const TileWindow &window, QRgb colour) const
    {
        QBuffer png;
        plainPicture(colour).save(&png, "png");
        for (const Tile &tile : window.tiles())
            ASSERT_TRUE(cache.store(layer, tile, png.data()));
    }

    // All of the cache, by their paths below its root.
    QStringList files() const
    {
        QStringList paths;
        WalkFolderMatching(folder.path(), "*.*", [&](const QString &name, const QString &subfolder) {
            paths += subfolder.isEmpty() ? name : subfolder + '/' + name;
        });
        return paths;
    }
};
