#include "analysis/listings/listingpictures.h"
#include "foundation/net/http.h"
#include "foundation/picture.h"
#include "support/http_server.h"
#include "support/server_certificate.h"
#include "support/test_files.h"

#include <QTemporaryDir>
#include <QUrl>

#include <webp/encode.h>

static QByteArray redWebP(QSize size)
{
    QImage picture(size, QImage::Format_RGBA8888);
    picture.fill(Qt::red);
    uint8_t *bytes = nullptr;
    const size_t count =
        WebPEncodeLosslessRGBA(picture.bits(), size.width(), size.height(), int(picture.bytesPerLine()), &bytes);
    const QByteArray file(reinterpret_cast<char *>(bytes), qsizetype(count));
    WebPFree(bytes);
    return file;
}

TEST(ListingPictures, OnlyPhotographsFromTheWebComeAndTheyGoWithTheirFolder)
{
    const QTemporaryDir place;
    const QString local = photoFile(place.filePath("local.jpg"));
    const QMap<QByteArray, QByteArray> files = {
        {"/main?fl=res,400|webp", redWebP({40, 30})},
        {"/photo", bytesOf(local)},
        {"/cut", redWebP({40, 30}).chopped(8)},
        {"/drawing", R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)"},
    };
    const ServerCertificate certificate;
    httpTrustAuthority(certificate.pem());
    const auto answer = [&](const HttpServer::Request &request) {
        const QByteArray path = QByteArray::fromPercentEncoding(request.path);
        return HttpServer::Reply{files.contains(path) ? 200 : 404, files[path]};
    };
    const HttpServer server(answer, &certificate, HttpServer::SideBySide);

    QString folder;
    {
        ListingPictures pictures;
        pictures.DownloadPictures({server.url("/main?fl=res,400|webp"), server.url("/missing"),
                                   QUrl::fromLocalFile(local).toString(), local, server.url("/cut"),
                                   server.url("/drawing"), server.url("/photo").remove("https:")},
                                  0);
        const QImage main = loadPicture(pictures.mainFile());
        ASSERT_EQ(main.size(), QSize(40, 30));
        EXPECT_GT(main.pixelColor(20, 15).red() - main.pixelColor(20, 15).blue(), 240);
        ASSERT_EQ(pictures.galleryFiles().size(), 1);
        EXPECT_EQ(loadPicture(pictures.galleryFiles()[0]).size(), QSize(80, 60));
        folder = QFileInfo(pictures.mainFile()).path();
        EXPECT_FALSE(QFile::permissions(folder) & (QFile::ReadGroup | QFile::ReadOther));

        pictures.DownloadPictures({"", server.url("/photo")}, 0);
        EXPECT_EQ(pictures.mainFile(), "");
        EXPECT_EQ(fileNames(folder, "*.*").size(), 1);
    }
    EXPECT_FALSE(FileExists(folder));
}
