#include "support/tile_server.h"

#include "foundation/net/services.h"
#include "map/tiles/noise.h"

#include <QBuffer>
#include <QPainter>
#include <QRandomGenerator>
#include <QRegularExpression>

namespace {

constexpr int plotSize = 64; // pixels

QByteArray encoded(const QImage &picture, const char *format = "png")
{
    QBuffer bytes;
    picture.save(&bytes, format);
    return bytes.data();
}

void paintPlot(QPainter &painter, Scenery scenery, const QRect &plot)
{
    QRandomGenerator dice(quint32(plot.x()) * 31 + quint32(plot.y()));
    const int column = plot.x() / plotSize, row = plot.y() / plotSize;
    const bool isStreet = column % 7 == 0 || row % 5 == 0;
    const QRect house(plot.topLeft() + QPoint(dice.bounded(6, 24), dice.bounded(6, 24)),
                      QSize(dice.bounded(16, 34), dice.bounded(16, 34)));
    switch (scenery) {
    case Scenery::Streets:
        painter.fillRect(plot, isStreet ? Qt::white : QColor(dice.bounded(3) ? 0xE0DFDF : 0xCDEBB0));
        painter.setPen(QColor(0xB9A99C));
        painter.setBrush(QColor(0xD9D0C9));
        if (!isStreet)
            painter.drawRoundedRect(house, 3, 3);
        break;
    case Scenery::Photograph:
        painter.fillRect(plot, isStreet ? QColor(0x77777A) : QColor(50, dice.bounded(70, 110), 45));
        if (!isStreet)
            painter.fillRect(house, QColor(dice.bounded(90, 190), 80, 65));
        for (int grain = 0; grain < 600; ++grain)
            painter.fillRect(plot.x() + dice.bounded(plotSize - 1), plot.y() + dice.bounded(plotSize - 1), 2, 2,
                             QColor(dice.bounded(120), dice.bounded(160), dice.bounded(120), 90));
        break;
    case Scenery::Boundaries:
        if (!isStreet) {
            painter.drawRect(plot);
            painter.drawLine(plot.topLeft(), house.bottomLeft());
            painter.drawRect(house);
        }
        break;
    case Scenery::Water:
        if ((column + row) % 12 < 4)
            painter.fillRect(plot, QColor(0x3070FF));
        break;
    case Scenery::Noise:
        if (const size_t band = column % 9; band < std::size(noiseBands))
            painter.fillRect(plot, QColor(noiseBands[band].colour));
        break;
    }
}

Scenery sceneryOf(const QString &path)
{
    if (path.contains("ORTOFOTO"))
        return Scenery::Photograph;
    if (path.contains("local-km"))
        return Scenery::Boundaries;
    if (path.contains("DIBAVOD"))
        return Scenery::Water;
    return path.contains("SHM2022") ? Scenery::Noise : Scenery::Streets;
}

// Pictures of whole windows all show the same part of the town.
QRect pixelsOf(const QString &path)
{
    static const QRegularExpression sized("width=(\\d+)&height=(\\d+)", QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression numbered("/(\\d+)/(\\d+)(\\.png)?$");
    if (const auto size = sized.match(path); size.hasMatch())
        return {0, 0, size.captured(1).toInt(), size.captured(2).toInt()};
    const auto numbers = numbered.match(path);
    const QPoint tile(numbers.captured(1).toInt(), numbers.captured(2).toInt());
    return {(path.endsWith(".png") ? tile : tile.transposed()) * tileSize, QSize(tileSize, tileSize)};
}

void setMapServices(const QString &address)
{
    Services &all = services();
    all.openStreetMap = all.officeMaps = all.cadastralMap = all.floodMap = all.noiseMap = address;
}

} // namespace

QByteArray inventedPicture(Scenery scenery, const QRect &pixels)
{
    QImage picture(pixels.size(), QImage::Format_ARGB32_Premultiplied);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(-pixels.topLeft());
    for (int x = 0; x < pixels.width(); x += plotSize) {
        for (int y = 0; y < pixels.height(); y += plotSize) {
            paintPlot(painter, scenery, {pixels.topLeft() + QPoint(x, y), QSize(plotSize, plotSize)});
        }
    }
    painter.end();
    return encoded(picture, scenery == Scenery::Photograph ? "jpeg" : "png");
}

TileServer::TileServer(Painter painter)
    : painter(std::move(painter))
    , server([this](const HttpServer::Request &request) { return answer(request); }, nullptr, HttpServer::SideBySide)
{
    setMapServices(server.url(""));
}

// The addresses are left empty, so that no test ever asks a real server.
TileServer::~TileServer()
{
    behave(Good);
    setMapServices({});
}

void TileServer::behave(Manner next, const QString &text)
{
    const std::lock_guard lock(mutex);
    manner = next;
    concerned = text;
    changed.notify_all();
}

QStringList TileServer::paths(const QString &text) const
{
    const std::lock_guard lock(mutex);
    return asked.filter(text);
}

QString TileServer::lastUserAgent() const
{
    const std::lock_guard lock(mutex);
    return userAgent;
}

TileServer::Manner TileServer::receive(const HttpServer::Request &request)
{
    const QString path = QString::fromUtf8(request.path);
    const auto mannerNow = [&] { return path.contains(concerned) ? manner : Good; };
    std::unique_lock lock(mutex);
    asked += path;
    userAgent = QString::fromUtf8(request.header("User-Agent"));
    changed.wait(lock, [&] { return mannerNow() != Slow; });
    return mannerNow();
}

HttpServer::Reply TileServer::answer(const HttpServer::Request &request)
{
    const Manner now = receive(request);
    if (now == Nonsense)
        return {.body = "<ServiceExceptionReport>Layer not defined</ServiceExceptionReport>"};
    const QString path = QString::fromUtf8(request.path);
    const QRect pixels = pixelsOf(path).adjusted(0, 0, 0, now == WrongSize ? -plotSize : 0);
    const QImage own = painter ? painter(path, pixels.size()) : QImage();
    const QByteArray body = own.isNull() ? inventedPicture(sceneryOf(path), pixels) : encoded(own);
    return {.status = now == Failing ? 500 : 200, .body = now == Cut ? body.left(body.size() / 2) : body};
}
