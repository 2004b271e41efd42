#include "map/pictures/solarpictures.h"

#include "cadastre/registers/ruianbuilding.h"
#include "map/layers/solar.h"

// So many metres around the building and its roofs, in the shape that both pictures have on the page.
static geo::Box around(const Solar_Nem &record, int metres)
{
    geo::Box box = record.box;
    geo::ExpandBox(box, metres);
    geo::FitBoxToAspect(box, 17.5, 13);
    return box;
}

MapPicture renderBuildingMap(const Solar_Nem &record, const CUZK_RUIAN_Stavba &building, const PictureFile &file)
{
    constexpr ShapeStyle outline = {0xFFFF0000, 2, Fill::ForwardHatch};
    const auto draw = [&](MapCanvas &canvas) { canvas.DrawMultiPolygon(building.Poly, building.Pos, outline); };
    return MapSketch({.box = around(record, 50)}, draw).render(file);
}

// The highest zoom at which the box is smaller than the picture; 0 when it never is.
static int zoomFor(const geo::Box &box, const QSize &size)
{
    constexpr int closest = 21, widest = 17;
    for (int zoom = closest; zoom >= widest; --zoom)
        if (fitsInto(size, box, zoom))
            return zoom;
    return 0;
}

// Composes the box from the orthophoto, as large as it fits into a picture of that size, and draws the panels on it.
static BuiltMap RenderSolarPicture(MapCanvas &canvas, const geo::Box &box, const QSize &size, const Solar_Nem &record,
                                   const PictureFile &file)
{
    if (box.isEmpty())
        return {BuiltMap::EmptyBox};
    const int zoom = zoomFor(box, size);
    if (zoom == 0)
        return {BuiltMap::TooLarge};
    canvas.layers = {.BaseLayer = MapLayer::Orthophoto};
    if (findLayer(MapLayer::Orthophoto)->host().isEmpty())
        return {BuiltMap::NoService};

    const QRect pixels = worldPixels(box, zoom);
    const TileWindow window = TileWindow::spanning(zoom, pixels);
    QString failure;
    if (!fetchAndRender(canvas, window, file.stop, &failure, tilePatience, file.silent))
        return {BuiltMap::MissingTiles, {}, failure};
    if (!record.isRejected())
        DrawSolarPanels(canvas, record, Panels::Active);
    return {BuiltMap::Done, pixels.translated(-window.pixels().topLeft())};
}

MapPicture renderRoofPicture(const Solar_Nem &record, const PictureFile &file)
{
    MapCanvas canvas;
    return finishPicture(canvas, RenderSolarPicture(canvas, around(record, 10), {1792, 1280}, record, file), file);
}
