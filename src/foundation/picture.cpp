#include "foundation/picture.h"

#include "foundation/files.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>

#include <mutex>

QImage loadPicture(const QString &path)
{
    constexpr int megabytes = 1024; // enough for a photograph of 200 megapixels
    static std::once_flag allowed;  // pictures are read on several threads
    std::call_once(allowed, QImageReader::setAllocationLimit, megabytes);
    QImageReader reader(path);
    reader.setAutoTransform(true);
    // Cameras and web pages name their files as they like: what counts is the content.
    reader.setDecideFormatFromContent(true);
    return reader.read();
}

static int saveOnWhite(const QImage &picture, const QString &path, int quality, QString *error)
{
    if (picture.isNull())
        return -1;
    QImage sheet(picture.size(), QImage::Format_RGB32);
    sheet.fill(Qt::white);
    QPainter(&sheet).drawImage(QRect(QPoint(), picture.size()), picture);
    QBuffer jpeg;
    return sheet.save(&jpeg, "JPEG", quality) && writeFileSafely(path, jpeg.data(), error) ? 0 : -1;
}

int SaveCImageAsJpeg(const QImage &picture, const QString &path, QString *error)
{
    return saveOnWhite(picture, path, 90, error);
}

static double shrinking(const QSize &size, int maxSide, int maxHeight)
{
    if (maxSide > 0)
        return std::min({1.0, double(maxSide) / size.width(), double(maxSide) / size.height()});
    return maxHeight > 0 ? std::min(1.0, double(maxHeight) / size.height()) : 1.0;
}

QImage shrunkPicture(const QImage &picture, int maxSide, int maxHeight)
{
    const double factor = picture.isNull() ? 1 : shrinking(picture.size(), maxSide, maxHeight);
    const QSize size(std::max(int(picture.width() * factor), 1), std::max(int(picture.height() * factor), 1));
    // Scaling to the very size keeps the picture as it is.
    return picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

int SaveImageAsJpeg(const QImage &picture, const QString &path, int maxSide, int maxHeight, QString *error)
{
    return saveOnWhite(shrunkPicture(picture, maxSide, maxHeight), path, 80, error);
}
