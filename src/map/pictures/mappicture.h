// A map as a picture file, for chapters and reports. It waits for its tiles, so it belongs into a job, and reads nothing
// but its arguments and the loaded registers.
#pragma once

#include "map/tiles/buildmap.h"

#include <functional>

constexpr int widestPictureZoom = 10; // of pictures that show whole towns

// With more of them the numbers of parcels would be too small to be read.
constexpr QSize mostTilesFor(PrintedWidth width)
{
    return width == PrintedWidth::Page ? QSize(6, 5) : QSize(4, 4);
}

struct PictureFile {
    QString path; // a JPEG when it ends in ".jpg", otherwise a PNG
    const std::atomic<int> *stop = nullptr;
    SilentLayers *silent = nullptr;
    bool withLegend = false; // where none stands beside it
};

struct MapPicture {
    enum Result { Written, NothingToShow, Failed, NoService };
    Result result = NothingToShow;
    QString error; // for the user
    BuiltMap::Result map = BuiltMap::Done;

    bool isWritten() const { return result == Written; }
};

// All of a map but its tiles. It is made where the data live, which takes next to no time, and holds whatever it shows as
// its own, so another thread can make the picture:
//
//     MapSketch sketch({.box = box}, [&](MapCanvas &canvas) { Render_LV(canvas, sheets); });
//     const MapPicture picture = sketch.render(file);
class MapSketch {
public:
    MapSketch() = default; // nothing to show
    MapSketch(const MapOrder &order, const std::function<void(MapCanvas &)> &draw,
              PrintedWidth width = PrintedWidth::Page);

    bool isEmpty() const { return plan.result == BuiltMap::EmptyBox; }
    // Of the picture, in pixels.
    QSize size() const { return plan.part.size(); }

    // Waits for the tiles, adds scale bar and attribution and writes the file. Whatever the result, no earlier picture
    // stays under that name.
    MapPicture render(const PictureFile &file);
    // The same, but the file's content goes there and the disk is left alone.
    MapPicture render(const PictureFile &file, QByteArray &content);

private:
    MapCanvas canvas;
    BuiltMap plan = {BuiltMap::EmptyBox};
    PrintedWidth width = PrintedWidth::Page;
};

// The last step alone, for a map that was built in another way.
MapPicture finishPicture(MapCanvas &canvas, const BuiltMap &map, const PictureFile &file,
                         PrintedWidth width = PrintedWidth::Page);
