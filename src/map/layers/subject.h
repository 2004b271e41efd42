// Draws the properties of ownership sheets and the parcels of access routes, for the window and for reports alike.
// All that is drawn comes as an argument, so it may be called on any thread that owns the sheets.
//
//     const BuiltMap map = BuildMap(canvas, {.box = box});
//     DrawAccessParcels(canvas, route);
//     Render_LV(canvas, *valuation.sheets);
#pragma once

#include "map/tiles/mapcanvas.h"

class LoadedSheets;
struct CUZK_RUIAN_Parcela;
struct CUZK_RUIAN_Stavba;
struct PropertyNotes;
struct LV_Item;
struct MapHighlight;
struct Pristup;

constexpr QRgb subjectColour = 0xFFFF0000;
constexpr QRgb accessColour = 0xFFFF8C00;

// By default that of valued properties in reports.
struct LvRenderStyle {
    ShapeStyle parcel = {subjectColour, 4, Fill::BackwardHatch};
    ShapeStyle building = {subjectColour, 2, Fill::Light};
    ShapeStyle right = {subjectColour, 2, Fill::Confetti}; // the parcels of a building right
    const MapHighlight *filter = nullptr;                  // what it draws itself is left out

    // The same outlines and fills in another colour.
    static LvRenderStyle in(QRgb colour);
};

// The valued properties of all sheets. What the register doesn't know isn't drawn.
void Render_LV(MapCanvas &canvas, const LoadedSheets &sheets, const LvRenderStyle &style = {});
// Those of a sheet that the caller chooses.
using PropertyChoice = std::function<bool(quint64 IdKN, const PropertyNotes &property)>;
void drawProperties(MapCanvas &canvas, const LV_Item &sheet, const PropertyChoice &isChosen,
                    const LvRenderStyle &style = {});
// Those that aren't valued.
void Render_LV_Other(MapCanvas &canvas, const LoadedSheets &sheets, const LvRenderStyle &style);
// The valued ones as circles with their counts, for maps on which outlines would be too small.
void Render_LV_Aggregated(MapCanvas &canvas, const LoadedSheets &sheets);

void DrawAccessParcels(MapCanvas &canvas, const Pristup &route);

// A record of the register, unless it lies outside the canvas.
void drawRecord(MapCanvas &canvas, const CUZK_RUIAN_Parcela &parcel, const ShapeStyle &style);
void drawRecord(MapCanvas &canvas, const CUZK_RUIAN_Stavba &building, const ShapeStyle &style);
