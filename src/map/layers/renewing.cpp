#include "map/layers/renewing.h"

#include "map/layers/viewport.h"

// The tiles of another zoom that cover the same place.
static TileWindow atZoom(const TileWindow &window, int zoom)
{
    if (zoom >= window.Zoom) {
        const int parts = 1 << (zoom - window.Zoom);
        return {zoom, window.TileX * parts, window.TileY * parts, window.TilesX * parts, window.TilesY * parts};
    }
    const int levels = window.Zoom - zoom;
    const QRect pixels = window.pixels();
    const auto farther = [levels](const QPoint &pixel) { return QPoint(pixel.x() >> levels, pixel.y() >> levels); };
    return TileWindow::spanning(zoom, {farther(pixels.topLeft()), farther(pixels.bottomRight())});
}

void deleteCadastralTiles(const TileCache &cache, const TileWindow &window)
{
    for (const MapLayer layer : {MapLayer::Cadastre, MapLayer::ColouredBoundaries, MapLayer::Easements})
        for (int zoom = Viewport::cadastreZoom; zoom <= Viewport::closestZoom; ++zoom)
            cache.DeleteWindowTiles(layer, atZoom(window, zoom));
}
