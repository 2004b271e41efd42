// Roofs and their panels on the map, moved as far as the user has moved them against the photograph.
#pragma once

#include "map/tiles/mapcanvas.h"
#include "portfolio/solar/solarnem.h"

void drawRoofs(MapCanvas &canvas, const Solar_Nem &record);
enum class Panels { SwitchedOff, Active };
void DrawSolarPanels(MapCanvas &canvas, const Solar_Nem &record, Panels which);

// How far they are moved, in metres of the map.
geo::Point solarShift(const Solar_Nem &record, double scaleRatio);
geo::Polygon TranslatePolygon(geo::Polygon polygon, const geo::Point &shift);
