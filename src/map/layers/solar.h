// Roofs and their panels on the map, moved as far as the user has moved them against the photograph.
#pragma once

#include "map/tiles/mapcanvas.h"
#include "portfolio/solar/solarrecord.h"

void drawRoofs(MapCanvas &canvas, const Solar_Nem &record);
enum class Panels { SwitchedOff, Active };
void DrawSolarPanels(MapCanvas &canvas, const Solar_Nem &record, Panels which);

// The panels that a map of that window shows over the point.
std::vector<Solar_Panel *> panelsAt(Solar_Nem &record, const geo::Point &point, const TileWindow &window);
