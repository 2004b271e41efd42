// Makes the picture file of a map while the user goes on. It belongs to the UI thread, which waits for nothing.
//
//     drawing.draw(noiseMap(g_Posudek, 50), path, [this](const MapPicture &picture) { show(picture); });
#pragma once

#include "map/pictures/mappicture.h"

#include <QObject>

#include <memory>
#include <optional>

class QThread;

class BackgroundMap : public QObject {
public:
    // Called on this thread once the file is there whole, or is gone because the map can't be had.
    using Done = std::function<void(const MapPicture &)>;

    using QObject::QObject;
    // Drops what it draws.
    ~BackgroundMap() override;

    // Takes the place of what it was asked for before, of which nothing more is heard.
    void draw(MapSketch sketch, const QString &path, Done done);
    void drop();

private:
    struct Order {
        MapSketch sketch;
        QString path;
        Done done;
        // Where the thread puts it: nothing else looks there, and no valuation is closed above it.
        QString unfinished = {};
        MapPicture picture = {};
    };
    void begin(Order order);
    void finish();

    std::optional<Order> present, next;
    std::atomic<int> stop = 0;
    std::unique_ptr<QThread> thread; // works on the present order
};
