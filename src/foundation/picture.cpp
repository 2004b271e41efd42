#include "foundation/picture.h"

#include "foundation/files.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <QtEndian>

#include <mutex>

static double shrinking(const QSize &size, int maxSide, int maxHeight)
{
    if (maxSide > 0)
        return std::min({1.0, double(maxSide) / size.width(), double(maxSide) / size.height()});
    return maxHeight > 0 ? std::min(1.0, double(maxHeight) / size.height()) : 1.0;
}

static QSize shrunk(const QSize &size, int maxSide, int maxHeight)
{
    const double factor = shrinking(size, maxSide, maxHeight);
    return {std::max(int(size.width() * factor), 1), std::max(int(size.height() * factor), 1)};
}

QImage loadPicture(const QString &path, int maxSide)
{
    constexpr int megabytes = 1024; // enough for a photograph of 200 megapixels
    static std::once_flag allowed;  // pictures are read on several threads
    std::call_once(allowed, QImageReader::setAllocationLimit, megabytes);
    QImageReader reader(path);
    reader.setAutoTransform(true);
    // Cameras and web pages name their files as they like: what counts is the content.
    reader.setDecideFormatFromContent(true);
    if (maxSide > 0 && !reader.size().isEmpty())
        reader.setScaledSize(shrunk(reader.size(), maxSide, 0));
    return reader.read();
}

bool isCutOff(const QString &path)
{
    constexpr char scan = '\xda';
    QByteArray file;
    ReadFileBytes(path, file);
    if (!file.startsWith("\xff\xd8\xff"))
        return false;
    // What stands before the picture may hold a small one with an end of its own. Each part tells its length.
    qsizetype place = 2;
    while (place + 4 <= file.size() && file[place] == '\xff' && file[place + 1] != scan)
        place += 2 + qFromBigEndian<quint16>(file.constData() + place + 2);
    return file.indexOf("\xff\xd9", place) < 0;
}

static QByteArray onWhite(const QImage &picture, int quality)
{
    if (picture.isNull())
        return {};
    QImage sheet(picture.size(), QImage::Format_RGB32);
    sheet.fill(Qt::white);
    QPainter(&sheet).drawImage(QRect(QPoint(), picture.size()), picture);
    QBuffer jpeg;
    return sheet.save(&jpeg, "JPEG", quality) ? jpeg.data() : QByteArray();
}

static int save(const QByteArray &jpeg, const QString &path, QString *error)
{
    return !jpeg.isEmpty() && writeFileSafely(path, jpeg, error) ? 0 : -1;
}

int SaveCImageAsJpeg(const QImage &picture, const QString &path, QString *error)
{
    return save(onWhite(picture, 90), path, error);
}

QByteArray toJpeg(const QImage &picture, int maxSide, int maxHeight)
{
    if (picture.isNull())
        return {};
    const QSize size = shrunk(picture.size(), maxSide, maxHeight);
    // Scaling to the very size keeps the picture as it is.
    return onWhite(picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation), 80);
}

int SaveImageAsJpeg(const QImage &picture, const QString &path, int maxSide, int maxHeight, QString *error)
{
    return save(toJpeg(picture, maxSide, maxHeight), path, error);
}
