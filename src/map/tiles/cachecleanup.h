// Keeps the cache of map tiles from growing for ever: at most once in five days a slow job in the background deletes
// leftovers of downloads and the tiles that are too old.
#pragma once

#include "map/tiles/tilecache.h"

#include <QThread>

#include <chrono>
#include <memory>

class MapCacheCleanup {
public:
    // Between its steps the job rests, so that the disk is free for the user.
    explicit MapCacheCleanup(std::chrono::milliseconds rest = std::chrono::milliseconds(500));
    ~MapCacheCleanup();

    // Starts the job when it is due; false when it isn't.
    bool start(const TileCache &cache, const Map_Cfg &validity);
    // Ends the job after its present file. One that didn't finish is due again.
    void Stop();

private:
    void Run(const TileCache &cache, const Map_Cfg &validity) const;
    bool restUnlessStopped() const;

    std::chrono::milliseconds rest;
    std::atomic<int> stopFlag = 0;
    std::unique_ptr<QThread> thread;
};
