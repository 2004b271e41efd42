#include "map/layers/datalayers.h"

#include "analysis/analyses.h"
#include "cadastre/registers/territorytables.h"
#include "chapters/access.h"
#include "foundation/joined.h"
#include "map/layers/comparables.h"
#include "map/layers/footprint.h"
#include "map/layers/subject.h"
#include "map/layers/viewport.h"
#include "pricedata/groups.h"
#include "pricedata/loaded.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

static constexpr QRgb grey = 0xFF808080, green = 0xFF008000, magenta = 0xFFFF00FF, blue = 0xFF0000FF,
                      orange = 0xFFFF8C00, roadColour = 0xFFFFA500;

static constexpr ShapeStyle tinted(QRgb colour)
{
    return {colour, 1, Fill::Light};
}

// ---- recorded sales

static void Render_CenoveUdaje(MapCanvas &canvas)
{
    for (const PriceGroup &group : GroupCenoveUdajeInBox(g_CenoveUdaje, canvas.Box())) {
        const KN_CenovyUdaj_Nemovitost &property = group.firstProperty(g_CenoveUdaje);
        canvas.DrawMultiPolygon(property.Poly, property.point(), tinted(group.selected ? orange : blue));
    }
}

static void Render_CenoveUdaje_Aggregated(MapCanvas &canvas)
{
    for (const KN_CenovyUdaj &record : g_CenoveUdaje.records) {
        if (record.Stav == KN_CenovyUdaj::FilteredOut || !overlap(record.Box, canvas.Box()))
            continue;
        for (const KN_CenovyUdaj_Nemovitost &property : record.Nemovitosti)
            if (within(property.point(), canvas.Box()))
                canvas.AddMarker(property.point());
    }
    canvas.DrawMarkers(blue, 2);
}

// ---- comparables

static void Render_Analyza_CU(MapCanvas &canvas, const MetodikaCena &methods)
{
    for (const bool rent : {false, true})
        if (!g_Analyzy.listsInUse(rent, methods).empty())
            drawComparables(canvas, g_Analyzy.listsOf(rent), MapCanvas::markerDiameter);
}

// ---- the register and the sheets

static void Render_Komunikace(MapCanvas &canvas)
{
    for (const CUZK_RUIAN_Manager::Area &area : g_RuianManager.registered())
        for (const CUZK_RUIAN_Parcela &parcel : area->parcely)
            if (isRoad(parcel))
                drawRecord(canvas, parcel, tinted(roadColour));
}

static void Render_PravniVztahy(MapCanvas &canvas, const LoadedSheets &sheets)
{
    Footprints footprints;
    const auto draw = [&](const std::vector<Nem_Item> &items, QRgb colour) {
        for (const Nem_Item &item : items) {
            if (const CUZK_RUIAN_Parcela *parcel = footprints.parcel(item.territory, item.parcel))
                drawRecord(canvas, *parcel, tinted(colour));
            for (const CUZK_RUIAN_Stavba *building : footprints.buildings(item.territory, item.building))
                drawRecord(canvas, *building, tinted(colour));
        }
    };
    for (const auto &sheet : sheets.items) {
        if (sheet->filter.onMap && overlap(sheet->relationsBox, canvas.Box())) {
            draw(sheet->filter.entitled, orange);
            draw(sheet->filter.obliged, blue);
        }
    }
}

static LvRenderStyle styleInWindow(QRgb colour, const MapState &state)
{
    LvRenderStyle style = LvRenderStyle::in(colour);
    style.building.fill = state.buildingFill();
    style.filter = &state;
    return style;
}

static void drawAccessFrames(MapCanvas &canvas, const Pristupy &routes)
{
    for (const Pristup &route : routes.list)
        if (!route.mapBox().isEmpty())
            canvas.DrawBox(route.mapBox(), accessColour);
}

static void Render_Highlight(MapCanvas &canvas, const MapState &state, bool roofs)
{
    constexpr int width = 4;
    const bool isListed = state.highlight == Highlight::Listed;
    const QRgb colour = isListed ? green : magenta;
    const ShapeStyle land{colour, width, Fill::BackwardHatch};
    const ShapeStyle house =
        roofs ? ShapeStyle{green, width, Fill::None}
              : ShapeStyle{colour, isListed && state.highlight_object ? 0 : width, state.buildingFill()};
    if (state.highlight_object)
        drawRecord(canvas, *state.highlight_object, land);
    for (const CUZK_RUIAN_Parcela &parcel : state.highlight_parcels)
        drawRecord(canvas, parcel, land);
    for (const CUZK_RUIAN_Stavba &building : state.highlight_buildings)
        drawRecord(canvas, building, house);
}

// ---- the whole map

static void drawOutlines(MapCanvas &canvas, const MapState &state, const PosudekData &valuation)
{
    const LoadedSheets &sheets = *valuation.sheets;
    if (state.show_roads)
        Render_Komunikace(canvas);
    if (state.show_access)
        for (const Pristup &route : valuation.pristupy->list)
            DrawAccessParcels(canvas, route);
    if (state.show_legal)
        Render_PravniVztahy(canvas, sheets);
    if (state.show_all_lv)
        Render_LV_Other(canvas, sheets, styleInWindow(grey, state));
    if (state.show_subject)
        Render_LV(canvas, sheets, styleInWindow(subjectColour, state));
    if (state.show_access)
        drawAccessFrames(canvas, *valuation.pristupy);
    if (state.highlight != Highlight::None)
        Render_Highlight(canvas, state, showsRoofs(state, valuation));
}

MapCanvas drawMap(const MapState &state, const PosudekData &valuation, const TileWindow &window)
{
    MapCanvas canvas;
    canvas.layers = state.tileLayers();
    canvas.setWindow(window);
    const bool isClose = window.Zoom >= Viewport::outlineZoom;

    // The evidence of the market lies lowest.
    if (state.show_prices)
        (isClose ? Render_CenoveUdaje : Render_CenoveUdaje_Aggregated)(canvas);
    if (state.show_analysis)
        Render_Analyza_CU(canvas, valuation.metodika->soucasna);

    if (isClose)
        drawOutlines(canvas, state, valuation);
    else if (state.show_subject)
        Render_LV_Aggregated(canvas, *valuation.sheets);
    return canvas;
}

bool showsRoofs(const MapState &state, const PosudekData &valuation)
{
    return state.not_selecting && valuation.metodika->Solar.ENABLE;
}

QString missingTerritoryText(const LoadedSheets &sheets)
{
    Footprints footprints;
    QStringList missing;
    for (const auto &sheet : sheets.items)
        if (!footprints.area(sheet->KU_Kod))
            missing += KU_Table.name(sheet->KU_Kod);
    missing.removeDuplicates();
    QString text;
    if (!missing.isEmpty())
        text =
            QString("RUIAN není načtený pro KÚ %1. Tamní nemovitosti nelze zobrazit na mapě.").arg(missing.join(", "));
    else if (g_RuianManager.state() == CUZK_RUIAN_Manager::NoAreas)
        text = "RUIAN data nejsou k dispozici. Parcely mimo ocenění nelze na mapě vybírat.";
    return text.isEmpty() ? text : joined({text, g_RuianManager.missingServer()}, "\n");
}
