#include "foundation/picture.h"

#include "foundation/files.h"

#include <QBuffer>
#include <QPainter>

int SaveCImageAsJpeg(const QImage &picture, const QString &path)
{
    QImage sheet(picture.size(), QImage::Format_RGB32);
    sheet.fill(Qt::white);
    QPainter painter(&sheet);
    painter.drawImage(QRect(QPoint(), picture.size()), picture);
    painter.end();
    QBuffer jpeg;
    return sheet.save(&jpeg, "JPEG", 90) && writeFileSafely(path, jpeg.data()) ? 0 : -1;
}
