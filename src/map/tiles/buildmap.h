// Maps for reports and previews, which wait for their tiles. Any number of threads may build them at once
// (foundation/parallel.h), except those of Qt's common pool, which painting needs for itself.
//
//     MapCanvas canvas;
//     const BuiltMap map = BuildMap(canvas, {.base = MapLayer::Orthophoto, .box = box, .stop = &job.abortRequest()});
//     if (map.result != BuiltMap::Done)
//         return map.result;
//     canvas.DrawPolygon(...);
//     canvas.drawScaleBar(map.part);
//     canvas.drawAttribution(map.part);
//     return canvas.SaveImage(map.part, path, "image/jpeg");
#pragma once

#include "map/tiles/mapcanvas.h"

#include <QMutex>

#include <chrono>
#include <map>

enum class MapOverlay { None, Flood, Noise };

// How long tiles are awaited. The time is extended while they keep coming.
constexpr std::chrono::milliseconds tilePatience = std::chrono::seconds(120);

// The layers whose tiles didn't come. The maps of one report share it, so that hundreds of them don't wait in turn for
// a server that is down; what the cache holds is still used.
class SilentLayers {
public:
    void add(MapLayer layer, const QString &why);
    bool contains(MapLayer layer) const { return !reason(layer).isEmpty(); }
    QString reason(MapLayer layer) const;

private:
    mutable QMutex mutex;
    std::map<MapLayer, QString> reasons;
};

struct MapOrder {
    MapLayer base = MapLayer::OpenStreetMap;
    MapOverlay overlay = MapOverlay::None;
    geo::Box box;
    QSize maxTiles = {6, 5};
    int minZoom = 16; // at this one the box may take more tiles
    const std::atomic<int> *stop = nullptr;
    SilentLayers *silent = nullptr;
};

struct BuiltMap {
    enum Result { Done = 0, MissingTiles = -1, TooLarge = -2, EmptyBox = -3, NoService = -4, Unreachable = -5 };
    Result result = Done;
    QRect part;  // of the mosaic that shows the box
    QString log; // what was asked for and what went wrong
};

// Composes the box with the cadastral map over it, at the highest zoom at which it fits into the tiles allowed.
BuiltMap BuildMap(MapCanvas &canvas, const MapOrder &order);

// Its two halves. After the first the canvas has its layers and its window, and can be drawn on where the data live; the
// second may then run on another thread.
BuiltMap planMap(MapCanvas &canvas, const MapOrder &order);
BuiltMap fillPlannedMap(MapCanvas &canvas, const BuiltMap &plan, const std::atomic<int> *stop = nullptr,
                        SilentLayers *silent = nullptr);

// Fetches what the canvas's layers need for the window and composes it. False, and why, when a layer can't be fetched
// at all, every missing tile has failed three times, the time is up or the flag is set.
bool fetchAndRender(MapCanvas &canvas, const TileWindow &window, const std::atomic<int> *stop = nullptr,
                    QString *error = nullptr, std::chrono::milliseconds patience = tilePatience,
                    SilentLayers *silent = nullptr);
