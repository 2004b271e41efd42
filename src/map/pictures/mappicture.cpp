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

static QByteArray typeOf(const PictureFile &file)
{
    return file.path.endsWith(".jpg") ? "image/jpeg" : "image/png";
}

static void addCaptions(MapCanvas &canvas, const QRect &part, const PictureFile &file, PrintedWidth width)
{
    if (file.withLegend)
        canvas.drawLegend(part);
    canvas.drawScaleBar(part, width);
    canvas.drawAttribution(part, width);
}

MapPicture finishPicture(MapCanvas &canvas, const BuiltMap &map, const PictureFile &file, PrintedWidth width)
{
    QFile::remove(file.path);
    if (map.result != BuiltMap::Done)
        return failure(map);
    addCaptions(canvas, map.part, file, width);
    QString error;
    if (canvas.SaveImage(map.part, file.path, typeOf(file), &error) != 0)
        return {MapPicture::Failed, error};
    return {MapPicture::Written};
}

MapSketch::MapSketch(const MapOrder &order, const std::function<void(MapCanvas &)> &draw, PrintedWidth width)
    : plan(planMap(canvas, order))
    , width(width)
{
    if (plan.result == BuiltMap::Done)
        draw(canvas);
}

MapPicture MapSketch::render(const PictureFile &file)
{
    return finishPicture(canvas, fillPlannedMap(canvas, plan, file.stop, file.silent), file, width);
}

MapPicture MapSketch::render(const PictureFile &file, QByteArray &content)
{
    const BuiltMap map = fillPlannedMap(canvas, plan, file.stop, file.silent);
    if (map.result != BuiltMap::Done)
        return failure(map);
    if (file.stop && *file.stop) // somebody may be waiting for the end
        return {};
    addCaptions(canvas, map.part, file, width);
    QString error;
    content = canvas.encoded(map.part, typeOf(file), &error);
    return {content.isEmpty() ? MapPicture::Failed : MapPicture::Written, error};
}
