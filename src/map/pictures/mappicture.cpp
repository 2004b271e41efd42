#include "map/pictures/mappicture.h"

#include <QFile>

static MapPicture failure(const BuiltMap &map)
{
    switch (map.result) {
    case BuiltMap::TooLarge: return {MapPicture::Failed, "Oblast mapy je příliš velká."};
    case BuiltMap::EmptyBox: return {};
    case BuiltMap::NoService: return {MapPicture::NoService, "Adresa mapové služby není nastavena."};
    default: return {MapPicture::Failed, "Mapové podklady se nepodařilo stáhnout."};
    }
}

MapPicture renderPicture(MapOrder order, const PictureFile &file, const std::function<void(MapCanvas &)> &draw,
                         PrintedWidth width)
{
    QFile::remove(file.path);
    order.stop = file.stop;
    order.silent = file.silent;
    MapCanvas canvas;
    const BuiltMap map = BuildMap(canvas, order);
    if (map.result != BuiltMap::Done)
        return failure(map);

    draw(canvas);
    if (file.withLegend)
        canvas.drawLegend(map.part);
    canvas.drawScaleBar(map.part, width);
    canvas.drawAttribution(map.part, width);
    QString error;
    if (canvas.SaveImage(map.part, file.path, file.path.endsWith(".jpg") ? "image/jpeg" : "image/png", &error) != 0)
        return {MapPicture::Failed, error};
    return {MapPicture::Written};
}
