#include "map/tiles/mapcanvas.h"

#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/parallel.h"
#include "map/tiles/captions.h"
#include "platform/platform.h"

#include <QBuffer>
#include <QImageWriter>
#include <QPainter>
#include <QThreadPool>
#include <QtMath>

namespace {

constexpr int markerReach = 50; // pixels within which points share a marker

// Across a page, the captions of a picture up to this wide have letters of seven points or more. Across half of
// it they get six, or scale bar and attribution would meet.
CaptionSize sizeForPrint(const QRect &part, PrintedWidth width)
{
    constexpr double legibleWidth = 800, legibleHalfWidth = 470;
    if (width == PrintedWidth::HalfPage)
        return {.scale = part.width() / legibleHalfWidth};
    return {.scale = std::max(part.width() / legibleWidth, 1.0)};
}

QImage newPicture(const QSize &size)
{
    QImage picture(size, QImage::Format_RGB32);
    platform::useLargePages(picture.bits(), picture.sizeInBytes());
    return picture;
}

// Has the picture painted in strips, on all cores.
void paintInStrips(QImage &picture, const std::function<void(QImage &strip, int top)> &paint)
{
    // Qt has large areas painted by its common pool, and would wait for ever once maps have taken all of its threads.
    Q_ASSERT_X(!QThreadPool::globalInstance()->contains(QThread::currentThread()), "map", "drawn in Qt's common pool");
    uchar *const pixels = picture.bits();
    inParallel((picture.height() + tileSize - 1) / tileSize, [&](std::size_t index) {
        const int top = int(index) * tileSize;
        QImage strip(pixels + top * picture.bytesPerLine(), picture.width(), std::min(tileSize, picture.height() - top),
                     picture.bytesPerLine(), picture.format());
        paint(strip, top);
    });
}

} // namespace

void MapCanvas::setWindow(const TileWindow &window)
{
    tiles = window;
    box = window.box();
    pixelsPerMetre = 1 / metresPerPixel(window.Zoom);
    Mosaic = {};
    shapes.clear();
    Markers.clear();
    markerInCell.clear();
}

QPointF MapCanvas::pixel(const geo::Point &point) const
{
    // Damaged coordinates must not overflow whole numbers.
    const auto whole = [](double pixels) { return std::trunc(qBound(-1e9, pixels + 0.5, 1e9)); };
    return {whole((point.x - box.min.x) * pixelsPerMetre), -whole((point.y - box.max.y) * pixelsPerMetre)};
}

QPolygonF MapCanvas::pixels(const geo::Ring &ring) const
{
    QPolygonF points(qsizetype(ring.size()));
    std::ranges::transform(ring, points.begin(), [this](const geo::Point &point) { return pixel(point); });
    return points;
}

// ---- the mosaic

bool MapCanvas::RenderMap(const TileWindow &window)
{
    setWindow(window);
    return composeFromCache();
}

bool MapCanvas::composeFromCache()
{
    return compose([this](MapLayer layer, const Tile &tile) { return cache.load(layer, tile); });
}

bool MapCanvas::compose(const TileSource &tileOf)
{
    if (Mosaic.isNull())
        Mosaic = newPicture(tiles.pixels().size());
    if (Mosaic.isNull())
        return tiles.tiles().empty();
    std::atomic<bool> complete = true;
    paintInStrips(Mosaic, [&](QImage &strip, int top) {
        if (!composeRow(strip, {tiles.Zoom, tiles.TileX, tiles.TileY + top / tileSize, tiles.TilesX, 1}, tileOf))
            complete = false;
    });
    return complete;
}

bool MapCanvas::composeRow(QImage &strip, const TileWindow &row, const TileSource &tileOf) const
{
    strip.fill(layers.BaseLayer == MapLayer::None ? QColor(Qt::white) : QColor(missingColour));
    bool complete = true;
    QPainter painter(&strip);
    for (const MapLayer layer : layers.shownAt(row.Zoom)) {
        painter.setOpacity(isTranslucent(layer) ? layers.OverlayOpacity : 1);
        for (const Tile &tile : row.tiles()) {
            const QImage picture = tileOf(layer, tile);
            complete = complete && !picture.isNull();
            // Where a base map is clear it must not look like a missing tile.
            if (layer == layers.BaseLayer && picture.hasAlphaChannel())
                painter.fillRect(row.cell(tile), Qt::white);
            painter.drawImage(row.cell(tile).topLeft(), picture);
        }
    }
    return complete;
}

// ---- shapes

void MapCanvas::DrawPolygon(const geo::Polygon &polygon, const geo::Point &fallback, const ShapeStyle &style)
{
    if (geo::isEmpty(polygon)) {
        const Fill fill = style.fill == Fill::None ? Fill::BackwardHatch : style.fill;
        drawCircle(fallback, markerDiameter, {style.colour, std::max(style.width, 1), fill});
        return;
    }
    AreaShape area{pixels(polygon.outer), {}, style};
    for (const geo::Ring &hole : polygon.inner)
        area.holes.push_back(pixels(hole));
    shapes.emplace_back(std::move(area));
}

void MapCanvas::DrawMultiPolygon(const geo::MultiPolygon &polygons, const geo::Point &fallback, const ShapeStyle &style)
{
    if (geo::isEmpty(polygons)) {
        DrawPolygon({}, fallback, style);
        return;
    }
    for (const geo::Polygon &polygon : polygons)
        DrawPolygon(polygon, fallback, style);
}

void MapCanvas::DrawBox(const geo::Box &frame, QRgb colour)
{
    constexpr int width = 3;
    shapes.emplace_back(AreaShape{QRectF(pixel(frame.min), pixel(frame.max)), {}, {colour, width, Fill::None}});
}

void MapCanvas::drawCircle(const geo::Point &centre, int diameter, const ShapeStyle &style, int number)
{
    shapes.emplace_back(CircleShape{pixel(centre), diameter, style, number});
}

void MapCanvas::AddMarker(const geo::Point &point)
{
    const QPoint at = pixel(point).toPoint();
    const QPoint cell(qFloor(double(at.x()) / markerReach), qFloor(double(at.y()) / markerReach));
    const size_t none = Markers.size();
    size_t first = none;
    for (const int dx : {-1, 0, 1}) {
        for (const int dy : {-1, 0, 1}) {
            const size_t index = markerInCell.value(cell + QPoint(dx, dy), none);
            if (index >= first)
                continue;
            const QPoint distance = Markers[index].pixel - at;
            if (std::abs(distance.x()) < markerReach && std::abs(distance.y()) < markerReach)
                first = index;
        }
    }
    if (first == none) {
        markerInCell.insert(cell, first);
        Markers.push_back({at, 0});
    }
    ++Markers[first].count;
}

void MapCanvas::DrawMarkers(QRgb colour, int width)
{
    for (const Marker &marker : std::exchange(Markers, {}))
        shapes.emplace_back(CircleShape{marker.pixel, markerDiameter, {colour, width, Fill::Light}, marker.count});
    markerInCell.clear();
}

void MapCanvas::drawScaleBar(const QRect &part, PrintedWidth width)
{
    const QImage bar = BuildScaleBar(tiles.groundMetresPerPixel(), sizeForPrint(part, width));
    shapes.emplace_back(PictureShape{part.topLeft() + QPoint(0, part.height() - bar.height()), bar});
}

void MapCanvas::drawAttribution(const QRect &part, PrintedWidth width)
{
    const QImage text = BuildAttribution(layers, true, sizeForPrint(part, width));
    shapes.emplace_back(PictureShape{part.bottomRight() - text.rect().bottomRight(), text});
}

void MapCanvas::drawLegend(const QRect &part)
{
    const QImage legend = legendOf(layers, sizeForPrint(part, PrintedWidth::Page));
    shapes.emplace_back(PictureShape{part.topRight() - legend.rect().topRight(), legend});
}

// ---- pictures

QImage MapCanvas::picture(const QRect &part, double pixelRatio) const
{
    const QRect shown = part & Mosaic.rect();
    if (shown.isEmpty())
        return {};
    QImage picture = newPicture(shown.size() * pixelRatio);
    paintInStrips(picture, [&](QImage &strip, int top) {
        QPainter painter(&strip);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(picture.rect().translated(0, -top), Mosaic, shown);
        painter.end();
        paintShapes(strip, shown.topLeft() + QPointF(0, top / pixelRatio), pixelRatio, shapes);
    });
    picture.setDevicePixelRatio(pixelRatio);
    return picture;
}

QByteArray MapCanvas::encoded(const QRect &part, const QByteArray &mimeType, QString *error) const
{
    // For PNG this means light packing, which is faster and loses nothing.
    constexpr int quality = 80;
    QBuffer bytes;
    QImageWriter writer(&bytes, QImageWriter::imageFormatsForMimeType(mimeType).value(0));
    writer.setQuality(quality);
    return writer.write(picture(part)) ? bytes.data() : fail(error, "Obrázek mapy nelze vytvořit.", QByteArray());
}

int MapCanvas::SaveImage(const QRect &part, const QString &path, const QByteArray &mimeType, QString *error) const
{
    const QByteArray bytes = encoded(part, mimeType, error);
    return !bytes.isEmpty() && writeFileSafely(path, bytes, error) ? 0 : -1;
}
