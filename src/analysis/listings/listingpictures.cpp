#include "analysis/listings/listingpictures.h"

#include "analysis/comparablelist.h"
#include "foundation/net/http.h"
#include "foundation/parallel.h"
#include "foundation/picture.h"

#include <QBuffer>
#include <QImageReader>

#include <webp/decode.h>

static constexpr int photoSide = 360;
static constexpr qint64 mostPixels = 50'000'000; // a small file can claim any size

// By its content, since servers choose the format as they like. Drawings are refused: they can refer to local files.
static QImage decodePicture(QByteArray bytes)
{
    const auto *data = reinterpret_cast<const uint8_t *>(bytes.constData());
    if (int width, height; WebPGetInfo(data, size_t(bytes.size()), &width, &height)) {
        QImage picture =
            qint64(width) * height <= mostPixels ? QImage(width, height, QImage::Format_RGBA8888) : QImage();
        const bool isDecoded = !picture.isNull()
                               && WebPDecodeRGBAInto(data, size_t(bytes.size()), picture.bits(),
                                                     size_t(picture.sizeInBytes()), int(picture.bytesPerLine()));
        return isDecoded ? picture : QImage();
    }
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true);
    const bool isPhotograph = QByteArrayList{"jpeg", "png", "gif"}.contains(reader.format());
    return isPhotograph && qint64(reader.size().width()) * reader.size().height() <= mostPixels ? reader.read()
                                                                                                : QImage();
}

// The picture's file, or nothing.
QString ListingPictures::DownloadListingPicture(const QString &address, std::size_t number,
                                                const std::atomic<int> &stop) const
{
    const QString url = address.startsWith("//") ? "https:" + address : address;
    if (!folder.isValid() || !(url.startsWith("http://") || url.startsWith("https://")))
        return {};
    const HttpReply reply = httpFetch({.url = url, .watch = {&stop}});
    const QString path = folder.filePath(QString("pict%1.jpg").arg(number));
    return reply.ok() && SaveCImageAsJpeg(decodePicture(reply.body), path) == 0 ? path : QString();
}

void ListingPictures::DownloadPictures(const QStringList &addresses, const std::atomic<int> &stop)
{
    clear();
    if (addresses.isEmpty())
        return;
    std::vector<QString> files(addresses.size());
    inParallel(
        files.size(), [&](std::size_t i) { files[i] = DownloadListingPicture(addresses[i], i, stop); },
        int(files.size()));
    main = files.front();
    gallery = QStringList(files.begin() + 1, files.end());
    gallery.removeAll(QString());
}

void ListingPictures::clear()
{
    if (!main.isEmpty())
        QFile::remove(main);
    for (const QString &file : gallery)
        QFile::remove(file);
    main.clear();
    gallery.clear();
}

void ListingPictures::storeIn(const AnalyzaList &list, const QUuid &id) const
{
    const QStringList files = QStringList(main) + gallery;
    for (int index = 0; index < files.size(); ++index)
        if (const QString path = list.GetPhotoPath(id, index); !path.isEmpty() && !files[index].isEmpty())
            SaveImageAsJpeg(loadPicture(files[index]), path, photoSide, 0);
}
