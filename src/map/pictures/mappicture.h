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

// Composes the map, lets the function draw on it, adds scale bar and attribution and writes the file. Whatever the
// result, no earlier picture stays under that name.
MapPicture renderPicture(MapOrder order, const PictureFile &file, const std::function<void(MapCanvas &)> &draw,
                         PrintedWidth width = PrintedWidth::Page);
// The last step alone, for a map that was built in another way.
MapPicture finishPicture(MapCanvas &canvas, const BuiltMap &map, const PictureFile &file,
                         PrintedWidth width = PrintedWidth::Page);
