#include "map/pictures/chaptermaps.h"

#include "foundation/geo/polygons.h"
#include "foundation/parallel.h"
#include "map/layers/subject.h"
#include "map/layers/viewport.h"
#include "map/pictures/propertymaps.h"
#include "valuation/access.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"

static constexpr QSize mostTilesOfPage = {8, 6};

std::optional<geo::Point> mainPropertyPoint(const PosudekData &valuation)
{
    const Adresa &address = valuation.head->adresa;
    if (address.POS_X == 0 || address.POS_Y == 0)
        return {};
    return geo::Point{address.POS_X, address.POS_Y};
}

// No box stays none.
static geo::Box shaped(geo::Box box, double metresAround, double width, double height)
{
    geo::ExpandBox(box, metresAround);
    geo::FitBoxToAspect(box, width, height);
    return box;
}

static geo::Box aroundMainProperty(const PosudekData &valuation, double metres, double width, double height)
{
    const auto point = mainPropertyPoint(valuation);
    return point && metres > 0 ? shaped({*point, *point}, metres, width, height) : geo::Box();
}

static void drawMainProperty(MapCanvas &canvas, const PosudekData &valuation)
{
    if (canvas.window().Zoom >= Viewport::outlineZoom)
        Render_LV(canvas, *valuation.sheets);
    else
        canvas.drawCircle(*mainPropertyPoint(valuation), MapCanvas::markerDiameter, {subjectColour, 4, Fill::Light});
}

MapSketch localityMap(const PosudekData &valuation, quint32 kilometres)
{
    const MapOrder order = {.base = MapLayer::BasicMap,
                            .box = aroundMainProperty(valuation, kilometres * 1000.0, 17.8, 17),
                            .maxTiles = mostTilesOfPage,
                            .minZoom = widestPictureZoom};
    return {order, [&](MapCanvas &canvas) { drawMainProperty(canvas, valuation); }};
}

MapSketch noiseMap(const PosudekData &valuation, quint32 metres)
{
    const MapOrder order = {.overlay = MapOverlay::Noise,
                            .box = aroundMainProperty(valuation, metres, 17.5, 11.1),
                            .maxTiles = mostTilesOfPage,
                            .minZoom = widestPictureZoom};
    return {order, [&](MapCanvas &canvas) { drawMainProperty(canvas, valuation); }};
}

// A parcel that the automatic frame would miss widens it, but a far one doesn't cost the reader the whole map.
static geo::Box frameOf(const Pristup &route)
{
    constexpr double seenMetres = 20, largestSide = 9000; // in the map's plane; it fits into the tiles of one picture
    const auto printed = [](const geo::Box &box) { return shaped(box, 0, 17.5, 13); };
    geo::Box frame = printed(route.mapBox());
    if (route.hasOwnBox() || frame.isEmpty())
        return frame;
    for (const PristupParcela &parcel : route.Parcely) {
        const geo::Point nearest = parcel.Poly.outer.empty() ? parcel.Pos : nearestPoint(parcel.Poly, frame);
        if (nearest == geo::Point() || distance(nearest, frame) == 0)
            continue;
        geo::Box wider = frame, seen = {nearest, nearest};
        geo::ExpandBox(seen, seenMetres);
        geo::extend(wider, seen);
        if (wider = printed(wider); wider.max.x - wider.min.x <= largestSide)
            frame = wider;
    }
    return frame;
}

MapSketch accessMap(const PosudekData &valuation, const Pristup &route, quint32 base, PrintedWidth width)
{
    const geo::Box box = base == Pristup::noMap ? geo::Box() : frameOf(route);
    const auto draw = [&](MapCanvas &canvas) {
        Render_LV(canvas, *valuation.sheets);
        DrawAccessParcels(canvas, route);
    };
    return {{.base = MapLayer(base), .box = box, .maxTiles = mostTilesFor(width)}, draw, width};
}

MapPicture RenderMistopisMap(const PosudekData &valuation, quint32 kilometres, const PictureFile &file)
{
    return localityMap(valuation, kilometres).render(file);
}

MapPicture RenderHlukMap(const PosudekData &valuation, quint32 metres, const PictureFile &file)
{
    return noiseMap(valuation, metres).render(file);
}

MapPicture RenderPristupMap(const PosudekData &valuation, const Pristup &route, quint32 base, const PictureFile &file,
                            PrintedWidth width)
{
    return accessMap(valuation, route, base, width).render(file);
}

QString monitorMapPath(const PosudekData &valuation, const LV_Item &sheet, MapLayer base)
{
    const QString name = base == MapLayer::Orthophoto ? "/F_%1_%2.jpg" : "/M_%1_%2.png";
    return valuation.folders.exports + name.arg(sheet.KU_Kod).arg(sheet.LV_Cislo);
}

MapPicture RenderMonitorMaps(const PosudekData &valuation, const std::atomic<int> *stop)
{
    const auto &sheets = valuation.sheets->items;
    std::vector<MapPicture> pictures(2 * sheets.size());
    SilentLayers silent;
    inParallel(pictures.size(), [&](std::size_t index) {
        const LV_Item &sheet = *sheets[index / 2];
        const MapLayer base = monitorMapBases[index % 2];
        pictures[index] = renderSheetMap(sheet, {base}, {monitorMapPath(valuation, sheet, base), stop, &silent});
    });
    for (const MapPicture::Result result : {MapPicture::Failed, MapPicture::Written})
        if (const auto picture = std::ranges::find(pictures, result, &MapPicture::result); picture != pictures.end())
            return *picture;
    return {};
}
