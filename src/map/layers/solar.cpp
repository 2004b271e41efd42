#include "map/layers/solar.h"

constexpr ShapeStyle roofStyle = {0xFF90EE90, 2};
constexpr ShapeStyle activeStyle = {0xFFFF0000, 1, Fill::Light};
constexpr ShapeStyle switchedOffStyle = {0xFFD3D3D3, 1, Fill::Light};

// In metres of the map; the record has decimetres on the ground.
static geo::Point shiftOf(const Solar_Nem &record, double scaleRatio)
{
    return {record.ShiftX * scaleRatio / 10, record.ShiftY * scaleRatio / 10};
}

static geo::Polygon TranslatePolygon(geo::Polygon polygon, const geo::Point &shift)
{
    const auto move = [&shift](geo::Ring &ring) {
        for (geo::Point &point : ring)
            point = {point.x + shift.x, point.y + shift.y};
    };
    move(polygon.outer);
    std::for_each(polygon.inner.begin(), polygon.inner.end(), move);
    return polygon;
}

void drawRoofs(MapCanvas &canvas, const Solar_Nem &record)
{
    const geo::Point shift = shiftOf(record, canvas.ScaleRatio());
    for (const Solar_Strecha &roof : record.Strechy)
        canvas.DrawPolygon(TranslatePolygon(roof.Strecha_Poly, shift), {}, roofStyle);
}

void DrawSolarPanels(MapCanvas &canvas, const Solar_Nem &record, Panels which)
{
    const geo::Point shift = shiftOf(record, canvas.ScaleRatio());
    for (const Solar_Panel &panel : record.Panely)
        if (panel.switchedOff == (which == Panels::SwitchedOff))
            canvas.DrawPolygon(TranslatePolygon(panel.Poly, shift), {},
                               panel.switchedOff ? switchedOffStyle : activeStyle);
}

std::vector<Solar_Panel *> panelsAt(Solar_Nem &record, const geo::Point &point, const TileWindow &window)
{
    const geo::Point shift = shiftOf(record, window.scaleRatio()), unshifted{point.x - shift.x, point.y - shift.y};
    std::vector<Solar_Panel *> found;
    for (Solar_Panel &panel : record.Panely)
        if (within(unshifted, panel.Poly))
            found.push_back(&panel);
    return found;
}
