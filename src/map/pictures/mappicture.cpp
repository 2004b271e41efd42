#include "map/pictures/mappicture.h"

#include "map/tiles/tiledownloader.h"

#include <QFile>

static MapPicture failure(const BuiltMap &map)
{
    switch (map.result) {
    case BuiltMap::TooLarge: return {MapPicture::Failed, "Oblast mapy je příliš velká.", map.result};
    case BuiltMap::EmptyBox: return {.map = map.result};
    case BuiltMap::NoService: return {MapPicture::NoService, "Adresa mapové služby není nastavena.", map.result};
    case BuiltMap::Unreachable: return {MapPicture::Failed, noMapConnection, map.result};
    default: return {MapPicture::Failed, "Mapové podklady se nepodařilo stáhnout.", map.result};
    }
}

MapPicture finishPicture(MapCanvas &canvas, const BuiltMap &map, const PictureFile &file, PrintedWidth width)
{
    QFile::remove(file.path);
    if (map.result != BuiltMap::Done)
        return failure(map);

    if (file.withLegend)
        canvas.drawLegend(map.part);
    canvas.drawScaleBar(map.part, width);
    canvas.drawAttribution(map.part, width);
    QString error;
    if (canvas.SaveImage(map.part, file.path, file.path.endsWith(".jpg") ? "image/jpeg" : "image/png", &error) != 0)
        return {MapPicture::Failed, error};
    return {MapPicture::Written};
}

MapPicture renderPicture(MapOrder order, const PictureFile &file, const std::function<void(MapCanvas &)> &draw,
                         PrintedWidth width)
{
    order.stop = file.stop;
    order.silent = file.silent;
    MapCanvas canvas;
    const BuiltMap map = BuildMap(canvas, order);
    if (map.result == BuiltMap::Done)
        draw(canvas);
    return finishPicture(canvas, map, file, width);
}
