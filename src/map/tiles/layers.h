// The layers of the map: where their tiles come from, where they are kept and when they are shown.
#pragma once

#include "map/tiles/mapconfig.h"
#include "map/tiles/tilewindow.h"

#include <span>

enum class MapLayer {
    None = 0,
    OpenStreetMap = 1,
    BasicMap = 2,
    Orthophoto = 3,
    Cadastre = 10,
    ColouredBoundaries = 11,
    Overview = 12,
    Easements = 13,
    FloodTiles = 20, // the same tiles as Flood, from another service
    Flood = 21,
    TownNoise = 30, // one source of Noise, in the same folder
    Noise = 31,
};

// Their addresses stand in services().
enum class MapServer { OpenStreetMap, OfficeMaps, OfficeCadastre, Flood, Noise };

struct LayerInfo {
    enum Service {
        Tiles,       // one request a tile
        Picture,     // one picture of the whole window, which is cut into tiles
        NoiseSources // such a picture of each source, merged
    };

    MapLayer layer;
    const char *folder;
    const char *extension;
    quint32 Map_Cfg::*validDays;
    MapServer server;
    Service service;
    int maxZoom;      // that the server has
    const char *path; // with {z} {x} {y}, or with {box} {width} {height} and perhaps {source}
    int shownFrom = 0;
    int shownTo = deepestZoom;

    // The server's address without a slash at its end; empty while none is set, and nothing can be downloaded then.
    QString host() const;
};

std::span<const LayerInfo> layerTable();
// Null for None and for a number that is no layer.
const LayerInfo *findLayer(MapLayer layer);

// What a map is composed of.
struct MapLayers {
    MapLayer BaseLayer = MapLayer::None;
    bool KnLayer = false;
    bool HpbLayer = false;
    bool OvLayer = false;
    bool VbLayer = false;
    bool FloodLayer = false;
    bool NoiseLayer = false;
    double OverlayOpacity = 0.5; // of floods and noise
    bool operator==(const MapLayers &) const = default;

    // Those that are switched on and can be shown at that zoom, from the bottom up.
    std::vector<MapLayer> shownAt(int zoom) const;
    // Whose maps these are.
    QString attribution(bool shortForm) const;
};

// Floods and noise, which let the map show through.
bool isTranslucent(MapLayer layer);
