#include "map/pictures/propertymaps.h"

#include "map/layers/footprint.h"
#include "map/layers/subject.h"

#include <QSet>

namespace {

constexpr QRgb laterRankColour = 0xFF0050FF;

// Properties of one sheet that are shown in one colour.
struct Shown {
    QRgb colour;
    PropertyChoice includes;
};

} // namespace

static geo::Box boxOf(const Footprint &footprint)
{
    geo::Box box;
    for (const CUZK_RUIAN_Parcela *parcel : footprint.parcels)
        geo::extend(box, parcel->box);
    for (const CUZK_RUIAN_Stavba *building : footprint.buildings)
        geo::extend(box, building->box);
    return box;
}

// A box for each of them that the register knows.
static std::vector<geo::Box> placesOf(const LV_Item &sheet, const PropertyChoice &includes)
{
    Footprints footprints;
    std::vector<geo::Box> places;
    sheet.forEachItem([&]<class Item>(const Item &item) {
        if constexpr (!std::is_same_v<Item, KN_Parcela_PZE>)
            if (includes(item.IdKN, item))
                places.push_back(boxOf(footprints.of(sheet, item)));
    });
    std::erase_if(places, std::mem_fn(&geo::Box::isEmpty));
    return places;
}

// On the map of a farm, a garden would be lost in the line around it.
static void markTinyPlaces(MapCanvas &canvas, const std::vector<geo::Box> &places, QRgb colour)
{
    constexpr int smallestSeen = 8, lineWidth = 4; // pixels
    for (const geo::Box &place : places) {
        const QPointF size = canvas.pixel(place.max) - canvas.pixel(place.min);
        if (std::max(std::abs(size.x()), std::abs(size.y())) < smallestSeen)
            canvas.AddMarker({std::midpoint(place.min.x, place.max.x), std::midpoint(place.min.y, place.max.y)});
    }
    canvas.DrawMarkers(colour, lineWidth);
}

static MapOrder orderFor(geo::Box box, const MapLook &look)
{
    const QSizeF shape = look.width == PrintedWidth::Page ? QSizeF(17.5, 11.1) : QSizeF(4, 3);
    geo::ExpandBox(box, look.metresAround);
    geo::FitBoxToAspect(box, shape.width(), shape.height());
    return {.base = look.base,
            .overlay = look.overlay,
            .box = box,
            .maxTiles = mostTilesFor(look.width),
            .minZoom = widestPictureZoom};
}

static MapPicture render(const LV_Item &sheet, const std::vector<Shown> &groups, const MapLook &look,
                         const PictureFile &file)
{
    std::vector<std::vector<geo::Box>> places;
    geo::Box box;
    for (const Shown &group : groups)
        for (const geo::Box &place : places.emplace_back(placesOf(sheet, group.includes)))
            geo::extend(box, place);
    const auto draw = [&](MapCanvas &canvas) {
        for (std::size_t index = 0; index < groups.size(); ++index) {
            drawProperties(canvas, sheet, groups[index].includes, LvRenderStyle::in(groups[index].colour));
            markTinyPlaces(canvas, places[index], groups[index].colour);
        }
    };
    return MapSketch(orderFor(box, look), draw, look.width).render(file);
}

MapPicture renderSheetMap(const LV_Item &sheet, const MapLook &look, const PictureFile &file)
{
    return render(sheet, {{subjectColour, [](quint64, const PropertyNotes &item) { return item.inSubject; }}}, look,
                  file);
}

MapPicture renderPropertyMap(const LV_Item &sheet, const PropertyPointer &property, const MapLook &look,
                             const PictureFile &file)
{
    const auto isIt = [wanted = &notesOf(property)](quint64, const PropertyNotes &item) { return &item == wanted; };
    return render(sheet, {{subjectColour, isIt}}, look, file);
}

MapPicture renderPledgeMap(const LV_Item &sheet, const ZastavyModel::Ranks &pledged, const MapLook &look,
                           const PictureFile &file)
{
    const auto among = [](const std::vector<quint64> &ids) -> PropertyChoice {
        return [set = QSet(ids.begin(), ids.end())](quint64 IdKN, const PropertyNotes &) { return set.contains(IdKN); };
    };
    return render(sheet, {{laterRankColour, among(pledged.later)}, {subjectColour, among(pledged.first)}}, look, file);
}
