// The thread behind a LiveMap. It turns a canvas into a finished picture, has the missing tiles fetched, and makes the
// picture again whenever some have come.
#pragma once

#include "map/tiles/mapcanvas.h"
#include "map/tiles/tiledownloader.h"

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

struct ComposedMap {
    QImage picture;
    TileWindow window;
    std::map<MapLayer, TileCounts> counts; // of the layers that are being fetched
    QString problem;                       // why one can't be, for people

    // No more tiles are awaited.
    bool complete() const;
};

class MapComposer {
public:
    // The function is called on the composer's thread when a picture is finished.
    explicit MapComposer(std::function<void()> finished);
    ~MapComposer();

    void compose(MapCanvas canvas, double pixelRatio);
    // Reads all tiles from the disk again.
    void reload();
    // Puts the newest picture in the place of the given one; false when there is no new one.
    bool exchange(ComposedMap &map);

private:
    struct Scene {
        MapCanvas canvas;
        double pixelRatio = 1;
    };
    void run();
    void set(bool &flag);

    std::function<void()> finished;
    std::mutex mutex; // for all below
    std::condition_variable wake;
    std::optional<Scene> next;
    std::optional<ComposedMap> result;
    bool tilesArrived = false, reloadWanted = false, ending = false;
    std::thread thread;
};
