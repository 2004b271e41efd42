#include "map/tiles/tilewindow.h"

#include "foundation/geo/projections.h"

#include <QtMath>

namespace {

constexpr double worldWidth = 40075016;
constexpr double halfWorld = worldWidth / 2;
constexpr double equatorLength = 40075016.686;

double pixelsAcross(int zoom)
{
    return std::ldexp(tileSize, zoom);
}

// Damaged coordinates end at the world's edge.
int pixelsFromEdge(double coordinate, int zoom)
{
    return int(qBound(0.0, (coordinate + halfWorld) / worldWidth, 1.0) * pixelsAcross(zoom));
}

int tileOf(int pixel)
{
    return qFloor(double(pixel) / tileSize);
}

int tilesFor(int pixels)
{
    return qCeil(double(pixels) / tileSize);
}

} // namespace

double metresPerPixel(int zoom)
{
    return worldWidth / pixelsAcross(zoom);
}

QPoint worldPixel(const geo::Point &point, int zoom)
{
    return {pixelsFromEdge(point.x, zoom), int(pixelsAcross(zoom)) - pixelsFromEdge(point.y, zoom)};
}

geo::Point worldPoint(const QPoint &pixel, int zoom)
{
    const double across = pixelsAcross(zoom);
    return {pixel.x() / across * worldWidth - halfWorld, (across - pixel.y()) / across * worldWidth - halfWorld};
}

QRect worldPixels(const geo::Box &box, int zoom)
{
    return {worldPixel({box.min.x, box.max.y}, zoom), worldPixel({box.max.x, box.min.y}, zoom) - QPoint(1, 1)};
}

bool fitsInto(const QSize &size, const geo::Box &box, int zoom)
{
    return size.width() * metresPerPixel(zoom) > box.max.x - box.min.x
           && size.height() * metresPerPixel(zoom) > box.max.y - box.min.y;
}

TileWindow TileWindow::spanning(int zoom, const QRect &pixels)
{
    const int x = tileOf(pixels.left()), y = tileOf(pixels.top());
    return {zoom, x, y, std::max(tileOf(pixels.right()) - x, 0) + 1, std::max(tileOf(pixels.bottom()) - y, 0) + 1};
}

TileWindow TileWindow::around(int zoom, const QRect &pixels)
{
    constexpr int margin = tileSize / 2, spareTiles = 2;
    return {zoom, tileOf(pixels.left() - margin), tileOf(pixels.top() - margin), tilesFor(pixels.width()) + spareTiles,
            tilesFor(pixels.height()) + spareTiles};
}

QRect TileWindow::pixels() const
{
    return {TileX * tileSize, TileY * tileSize, TilesX * tileSize, TilesY * tileSize};
}

geo::Box TileWindow::box() const
{
    return {worldPoint(QPoint(TileX, TileY + TilesY) * tileSize, Zoom),
            worldPoint(QPoint(TileX + TilesX, TileY) * tileSize, Zoom)};
}

double TileWindow::groundMetresPerPixel() const
{
    geo::Point degrees;
    geo::g_MercatorToWgs84.forward(worldPoint(pixels().topLeft(), Zoom), degrees);
    return std::cos(qDegreesToRadians(degrees.y)) * equatorLength / pixelsAcross(Zoom);
}

double TileWindow::scaleRatio() const
{
    const double ground = groundMetresPerPixel();
    return ground == 0 ? 0 : metresPerPixel(Zoom) / ground;
}

TileWindow TileWindow::withinWorld() const
{
    if (TilesX <= 0 || TilesY <= 0 || Zoom < 0 || Zoom > deepestZoom)
        return {Zoom};
    const QRect part = QRect(TileX, TileY, TilesX, TilesY) & QRect(0, 0, 1 << Zoom, 1 << Zoom);
    return {Zoom, part.x(), part.y(), part.width(), part.height()};
}

std::vector<Tile> TileWindow::tiles() const
{
    const TileWindow part = withinWorld();
    std::vector<Tile> all;
    for (int column = 0; column < part.TilesX; ++column)
        for (int row = 0; row < part.TilesY; ++row)
            all.push_back({Zoom, part.TileX + column, part.TileY + row});
    return all;
}

QRect TileWindow::cell(const Tile &tile) const
{
    return {(tile.x - TileX) * tileSize, (tile.y - TileY) * tileSize, tileSize, tileSize};
}
