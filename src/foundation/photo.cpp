#include "foundation/photo.h"

#include "foundation/files.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>

QImage loadPicture(const QString &path)
{
    QImageReader reader(path);
    reader.setAutoTransform(true);
    // Cameras and web pages name their files as they like: what counts is the content.
    reader.setDecideFormatFromContent(true);
    return reader.read();
}

static double shrinking(const QSize &size, int maxSide, int maxHeight)
{
    if (maxSide > 0)
        return std::min({1.0, double(maxSide) / size.width(), double(maxSide) / size.height()});
    return maxHeight > 0 ? std::min(1.0, double(maxHeight) / size.height()) : 1.0;
}

int SaveImageAsJpeg(const QImage &image, const QString &path, int maxSide, int maxHeight, QString *error)
{
    if (image.isNull())
        return 1;
    const double factor = shrinking(image.size(), maxSide, maxHeight);
    const QSize size(std::max(int(image.width() * factor), 1), std::max(int(image.height() * factor), 1));
    QImage paper(size, QImage::Format_RGB32);
    paper.fill(Qt::white);
    // Scaling to the very size keeps the picture as it is.
    QPainter(&paper).drawImage(QPoint(), image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    QBuffer jpeg;
    return paper.save(&jpeg, "JPEG", 80) && writeFileSafely(path, jpeg.data(), error) ? 0 : 1;
}
