#include "map/tiles/tilecache.h"

#include "foundation/files.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImageReader>
#include <QRandomGenerator>

#include <filesystem>

namespace {

constexpr int bucketSize = 100; // columns and rows that share a folder
constexpr qint64 secondsADay = 86400;

void forEachFile(const QString &folder, const QString &extension, const std::atomic<int> *stop,
                 const std::function<void(const QString &path)> &action)
{
    const auto found = [&](const QString &name, const QString &subfolder) {
        action(folder + '/' + subfolder + '/' + name);
    };
    WalkFolderMatching(folder, "*." + extension, found, stop);
}

QString extensionOf(MapLayer layer)
{
    const LayerInfo *info = findLayer(layer);
    return info ? info->extension : "";
}

// The decoder would fill in grey what has been cut off.
bool isWholeJpeg(const QByteArray &bytes)
{
    constexpr const char *start = "\xFF\xD8", *scan = "\xFF\xDA", *end = "\xFF\xD9";
    return bytes.startsWith(start) && bytes.lastIndexOf(end) > bytes.lastIndexOf(scan);
}

// A drive on the network may tell only on closing that it is full.
bool writeWhole(QFile &file, const QByteArray &bytes)
{
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size())
        return false;
    file.close();
    return file.error() == QFile::NoError;
}

// QFile::rename would copy over a target that another program has just made, in sight of its readers.
bool putInPlace(const QFile &file, const QString &target)
{
    std::error_code error;
    std::filesystem::rename(file.filesystemFileName(), QFile(target).filesystemFileName(), error);
    return !error;
}

bool isOld(const QDateTime &written, const TileAgeRule &rule)
{
    const qint64 age = (QDateTime::currentSecsSinceEpoch() - written.toSecsSinceEpoch()) / secondsADay;
    return age > rule.MaxAgeDays || (rule.CutOffDate.isValid() && written.date() <= rule.CutOffDate);
}

} // namespace

QImage decodeMapPicture(const QByteArray &bytes, const QSize &size)
{
    // Servers mix both kinds within one layer, whatever its files are called.
    const bool isPng = bytes.startsWith("\x89PNG");
    if (!isPng && !isWholeJpeg(bytes))
        return {};
    QBuffer buffer;
    buffer.setData(bytes);
    QImageReader reader(&buffer, isPng ? "png" : "jpeg");
    reader.setAutoDetectImageFormat(false);
    return reader.size() == size ? reader.read() : QImage();
}

QString TileCache::GetLayerFolder(MapLayer layer) const
{
    const LayerInfo *info = findLayer(layer);
    return info && !CacheRoot.isEmpty() ? CacheRoot + '/' + info->folder : QString();
}

QString TileCache::path(MapLayer layer, const Tile &tile) const
{
    const QString folder = GetLayerFolder(layer);
    if (folder.isEmpty())
        return {};
    return folder
           + QString::asprintf("/%d/%d_%d/%d_%d.", tile.zoom, tile.x / bucketSize * bucketSize,
                               tile.y / bucketSize * bucketSize, tile.x, tile.y)
           + extensionOf(layer);
}

bool TileCache::has(MapLayer layer, const Tile &tile) const
{
    return QFileInfo::exists(path(layer, tile));
}

QImage TileCache::load(MapLayer layer, const Tile &tile) const
{
    QFile file(path(layer, tile));
    if (file.fileName().isEmpty() || !file.open(QIODevice::ReadOnly))
        return {};
    QImage picture = decodeMapPicture(file.readAll());
    if (picture.isNull())
        file.remove();
    // The two formats that are drawn fastest.
    picture.convertTo(picture.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return picture;
}

// Not by writeFileSafely: the clean-up must know leftovers by their name, and no tile is worth waiting for the disk.
bool TileCache::store(MapLayer layer, const Tile &tile, const QByteArray &bytes) const
{
    const QString target = path(layer, tile);
    if (target.isEmpty() || CreateFolderPath(QFileInfo(target).path()) != 0)
        return false;
    QFile file(target + '.' + QString::number(QRandomGenerator::system()->generate64(), 16) + ".tmp");
    if (writeWhole(file, bytes) && putInPlace(file, target))
        return true;
    file.remove();
    return has(layer, tile); // somebody else was faster, and is reading it
}

quint64 TileCache::GetLayerCacheSize(MapLayer layer) const
{
    quint64 bytes = 0;
    forEachFile(GetLayerFolder(layer), extensionOf(layer), nullptr,
                [&bytes](const QString &file) { bytes += QFileInfo(file).size(); });
    return bytes;
}

void TileCache::DeleteWindowTiles(MapLayer layer, const TileWindow &window) const
{
    for (const Tile &tile : window.tiles())
        if (has(layer, tile))
            QFile::remove(path(layer, tile));
}

void TileCache::DeleteOldTiles(MapLayer layer, const TileAgeRule &rule, const std::atomic<int> *stop) const
{
    forEachFile(GetLayerFolder(layer), extensionOf(layer), stop, [&rule](const QString &file) {
        if (isOld(QFileInfo(file).lastModified(), rule))
            QFile::remove(file);
    });
}

void TileCache::DeleteTempFiles(MapLayer layer, const std::atomic<int> *stop) const
{
    // Another copy of the program may be writing the younger ones.
    const QDateTime anHourAgo = QDateTime::currentDateTime().addSecs(-60 * 60);
    forEachFile(GetLayerFolder(layer), "tmp", stop, [&anHourAgo](const QString &file) {
        if (QFileInfo(file).lastModified() < anHourAgo)
            QFile::remove(file);
    });
}
