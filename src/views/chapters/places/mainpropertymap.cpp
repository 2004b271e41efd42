#include "views/chapters/places/mainpropertymap.h"

#include "foundation/geo/wkt.h"
#include "valuation/open/openvaluation.h"

ShownMap surroundingsOfMainProperty(const QString &fileName, quint32 distance, SurroundingsSketch sketch)
{
    const auto point = mainPropertyPoint(g_Posudek);
    return {.fileName = fileName,
            .distance = distance,
            .subject = point ? geo::PointToWkt(*point) + valuedOnMap(*g_Posudek.sheets) : QString(),
            .unknownPlace = "Poloha hlavní nemovitosti není známa, mapu nelze vytvořit.",
            .sketch = [=] { return sketch(g_Posudek, distance); }};
}
