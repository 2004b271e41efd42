#include "map/pictures/propertymaps.h"
#include "reports/sections/naming.h"
#include "reports/sections/sheetblocks.h"
#include "valuation/risks.h"

namespace {

// The options of a sheet and those of a property are the same under other names.
struct MapChoice {
    enum Size : quint32 { Large, Small, None };
    quint32 size;
    bool streets, basic, photo, floods;
    quint32 metresAround;
};

using Drawing = std::function<MapPicture(const MapLook &, const PictureFile &)>;

} // namespace

QString layerTitle(MapLayer base)
{
    switch (base) {
    case MapLayer::OpenStreetMap: return "OpenStreetMap";
    case MapLayer::BasicMap: return "Základní mapa";
    case MapLayer::Orthophoto: return "Ortofoto";
    default: return "Katastrální mapa";
    }
}

void writeMaps(Report &report, const QList<Figure> &maps, PrintedWidth width)
{
    if (width == PrintedWidth::HalfPage)
        return report.smallFigures(maps);
    for (const Figure &map : maps)
        report.largeFigure(map);
}

static bool isFlooded(const PropertyNotes &property)
{
    return std::max(property.floodOfLand, property.floodOfBuilding) >= Rizika_Zaplavy::Q100;
}

static void writeChosen(Report &report, const MapChoice &choice, const QString &subject, const Drawing &draw)
{
    if (choice.size >= MapChoice::None)
        return;
    const PrintedWidth width = choice.size == MapChoice::Large ? PrintedWidth::Page : PrintedWidth::HalfPage;
    QList<Figure> maps;
    const auto add = [&](bool isWanted, MapLayer base, MapOverlay overlay = MapOverlay::None) {
        const MapLook look = {base, overlay, width, choice.metresAround};
        const QString layer = overlay == MapOverlay::Flood ? "Záplavová území" : layerTitle(base);
        if (isWanted)
            maps += mapFigure(layer + " – " + subject, [=](const PictureFile &file) { return draw(look, file); });
    };
    add(choice.streets, MapLayer::OpenStreetMap);
    add(choice.basic, MapLayer::BasicMap);
    add(choice.photo, MapLayer::Orthophoto);
    add(choice.floods, MapLayer::OpenStreetMap, MapOverlay::Flood);
    report.label("Mapy");
    writeMaps(report, maps, width);
}

void writeMaps(Report &report, const LV_Item &sheet, const PM_PredmetExport &options)
{
    bool floods = false;
    sheet.forEachItem([&floods](const PropertyNotes &item) { floods |= item.inSubject && isFlooded(item); });
    const MapChoice choice = {
        options.LV_MAP,  options.LV_OSM, options.LV_ZM, options.LV_OFOTO, options.LV_DIBAVOD && floods,
        options.LV_MAP_M};
    writeChosen(report, choice, sheetTitle(sheet),
                [&sheet](const MapLook &look, const PictureFile &file) { return renderSheetMap(sheet, look, file); });
}

void writeMaps(Report &report, const LV_Item &sheet, const PropertyPointer &property, const PM_PredmetExport &options)
{
    const MapChoice choice = {options.NEM_MAP,
                              options.NEM_OSM,
                              options.NEM_ZM,
                              options.NEM_OFOTO,
                              options.NEM_DIBAVOD && isFlooded(notesOf(property)),
                              options.NEM_MAP_M};
    writeChosen(report, choice, propertyName(sheet.key(property).kind, FormatNemText(property)),
                [&sheet, property](const MapLook &look, const PictureFile &file) {
                    return renderPropertyMap(sheet, property, look, file);
                });
}
