// How the world is cut into tiles. At zoom z it is 256 * 2^z pixels wide and high; these world pixels count from its
// north-west corner, and a tile is 256 of them square.
#pragma once

#include "foundation/geo/geometry.h"

#include <QRect>

constexpr int tileSize = 256;
constexpr int deepestZoom = 22;

struct Tile {
    int zoom = 0;
    int x = 0; // column
    int y = 0; // row
    bool operator==(const Tile &) const = default;
};

// Web-Mercator metres, which are shorter than those on the ground.
double metresPerPixel(int zoom);

// The world pixel that holds the point, and the point at a pixel's north-west corner.
QPoint worldPixel(const geo::Point &point, int zoom);
geo::Point worldPoint(const QPoint &pixel, int zoom);
// The world pixels between the corners of the box.
QRect worldPixels(const geo::Box &box, int zoom);
// Whether a picture of that size has room for the box and a little more.
bool fitsInto(const QSize &size, const geo::Box &box, int zoom);

// A rectangle of tiles at one zoom. It may reach beyond the world's edges.
struct TileWindow {
    int Zoom = 0;
    int TileX = 0; // the first column and row
    int TileY = 0;
    int TilesX = 0; // how many columns and rows
    int TilesY = 0;
    bool operator==(const TileWindow &) const = default;

    // The fewest tiles that hold these world pixels.
    static TileWindow spanning(int zoom, const QRect &pixels);
    // The tiles for a view of these world pixels, with at least half a tile to spare on every side for panning.
    static TileWindow around(int zoom, const QRect &pixels);

    QRect pixels() const;
    geo::Box box() const;
    // True metres of one pixel at the north-west corner.
    double groundMetresPerPixel() const;
    // Web-Mercator metres for one metre on the ground.
    double scaleRatio() const;

    // Without what lies beyond the world's edges.
    TileWindow withinWorld() const;
    // Those that exist, column by column.
    std::vector<Tile> tiles() const;
    // Where a tile lies in a picture of the window.
    QRect cell(const Tile &tile) const;
};
