#include "map/layers/comparables.h"

#include "analysis/comparablelist.h"

static constexpr ShapeStyle soldStyle = {0xFF0000FF, 2, Fill::None};
static constexpr int rimWidth = 3;
// Without it a green or purple rim is lost among the trees and roofs of the orthophoto.
static constexpr ShapeStyle haloStyle = {0xFFFFFFFF, rimWidth + 4, Fill::None};

void DrawNumberedPoint(MapCanvas &canvas, const AnalyzaItem &item, int diameter, QRgb colour)
{
    for (const KN_CenovyUdaj_Nemovitost &property : item.cu.Nemovitosti)
        if (!geo::isEmpty(property.Poly))
            canvas.DrawMultiPolygon(property.Poly, property.point(), soldStyle);
    if (const auto position = item.position()) {
        canvas.drawCircle(*position, diameter, haloStyle, 0);
        canvas.drawCircle(*position, diameter, {colour, rimWidth, Fill::Light}, int(item.number));
    }
}

void drawComparables(MapCanvas &canvas, const std::vector<const AnalyzaList *> &lists, int diameter)
{
    for (const AnalyzaList *list : lists)
        for (const AnalyzaItem &item : list->items)
            if (item.isActive())
                DrawNumberedPoint(canvas, item, diameter, list->kind.colour);
}
