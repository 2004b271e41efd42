// What every map of the program is drawn on: a window of tiles, composed into a mosaic, and shapes over it.
//
//     canvas.layers = {.BaseLayer = MapLayer::Orthophoto, .KnLayer = true};
//     canvas.RenderMap(window);                    // or BuildMap, which also chooses the window and fetches its tiles
//     canvas.DrawPolygon(parcel.Poly, parcel.Pos, {0xFFFF0000, 4, Fill::BackwardHatch});
//     canvas.SaveImage(crop, path, "image/jpeg");
//
// Drawing only notes the shapes, which takes next to no time; they are painted when a picture is asked for. A canvas is
// a plain value that points to nothing, so it can be drawn on where the data live and handed to another thread.
#pragma once

#include "map/tiles/shapes.h"
#include "map/tiles/tilecache.h"

#include <QHash>

#include <functional>

// How much of a page's width a map takes in print.
enum class PrintedWidth { Page, HalfPage };

class MapCanvas {
public:
    static constexpr QRgb missingColour = 0xFFC0C0C0; // where the base map has no tile
    static constexpr int markerDiameter = 41;

    TileCache cache;
    MapLayers layers;

    // Begins a new map, with neither mosaic nor shapes.
    void setWindow(const TileWindow &window);
    const TileWindow &window() const { return tiles; }
    // What lies outside it needn't be drawn.
    const geo::Box &Box() const { return box; }
    // Web-Mercator metres for one metre on the ground.
    double ScaleRatio() const { return tiles.scaleRatio(); }
    // Where the point lies in the mosaic, in whole pixels.
    QPointF pixel(const geo::Point &point) const;

    // Begins a new map and composes its mosaic from the cache. False when a tile is missing.
    bool RenderMap(const TileWindow &window);
    // Composes the mosaic anew, from the cache or another source; the shapes stay. The source is asked on several threads,
    // and has null for what is missing.
    using TileSource = std::function<QImage(MapLayer, const Tile &)>;
    bool compose(const TileSource &tileOf);
    bool composeFromCache();

    // What has no outline is shown as a circle at the fallback point.
    void DrawPolygon(const geo::Polygon &polygon, const geo::Point &fallback, const ShapeStyle &style);
    void DrawMultiPolygon(const geo::MultiPolygon &polygons, const geo::Point &fallback, const ShapeStyle &style);
    void DrawBox(const geo::Box &frame, QRgb colour);
    // With the number in it, unless that is 0.
    void drawCircle(const geo::Point &centre, int diameter, const ShapeStyle &style, int number = 0);
    // Points that lie close together become one circle with their count. Drawing them begins a new collection.
    void AddMarker(const geo::Point &point);
    void DrawMarkers(QRgb colour, int width);
    // In the lower corners of that part of the mosaic, large enough to be read in print.
    void drawScaleBar(const QRect &part, PrintedWidth width = PrintedWidth::Page);
    void drawAttribution(const QRect &part, PrintedWidth width = PrintedWidth::Page);
    // That of the layers, if they have one, in its upper right corner.
    void drawLegend(const QRect &part);

    // A part of the mosaic with the shapes on it; for a screen at 200 % with a ratio of 2. Null without a mosaic.
    QImage picture(const QRect &part, double pixelRatio = 1) const;
    // That picture as a file of the type "image/png" or "image/jpeg"; empty when there is none, and why.
    QByteArray encoded(const QRect &part, const QByteArray &mimeType, QString *error = nullptr) const;
    // Writes that file: 0, or -1 and why not.
    int SaveImage(const QRect &part, const QString &path, const QByteArray &mimeType, QString *error = nullptr) const;

private:
    struct Marker {
        QPoint pixel;
        int count;
    };
    bool composeRow(QImage &strip, const TileWindow &row, const TileSource &tileOf) const;
    QPolygonF pixels(const geo::Ring &ring) const;

    TileWindow tiles;
    geo::Box box;
    double pixelsPerMetre = 0;
    QImage Mosaic;
    std::vector<MapShape> shapes;
    std::vector<Marker> Markers;
    QHash<QPoint, size_t> markerInCell; // of a grid so fine that no two markers share a cell
};
