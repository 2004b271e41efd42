#include "map/pictures/mappicture.h"

#include <QFile>

static MapPicture failure(const BuiltMap &map)
{
    switch (map.result) {
    case BuiltMap::TooLarge: return {MapPicture::Failed, "Oblast mapy je příliš velká."};
    case BuiltMap::EmptyBox: return {};
    default: return {MapPicture::Failed, "Mapové podklady se nepodařilo stáhnout."};
    }
}

MapPicture renderPicture(MapOrder order, const PictureFile &file, const std::function<void(MapCanvas &)> &draw)
{
    QFile::remove(file.path);
    order.stop = file.stop;
    MapCanvas canvas;
    const BuiltMap map = BuildMap(canvas, order);
    if (map.result != BuiltMap::Done)
        return failure(map);

    draw(canvas);
    canvas.drawScaleBar(map.part);
    canvas.drawAttribution(map.part);
    QString error;
    if (canvas.SaveImage(map.part, file.path, file.path.endsWith(".jpg") ? "image/jpeg" : "image/png", &error) != 0)
        return {MapPicture::Failed, error};
    return {MapPicture::Written};
}
