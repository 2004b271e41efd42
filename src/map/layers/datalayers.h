// All that the map's window draws over the tiles. It reads the loaded price records and areas, on the UI thread.
#pragma once

#include "map/layers/mapstate.h"
#include "map/tiles/mapcanvas.h"

class LoadedSheets;
class PosudekData;

// The canvas of the window with the layers that are switched on, each over those before it.
MapCanvas drawMap(const MapState &state, const PosudekData &valuation, const TileWindow &window);

// For the solar assessment the map shows roofs: from close by, on the orthophoto and unfilled.
bool showsRoofs(const MapState &state, const PosudekData &valuation);

// What the map can't show for want of the territorial register, for people; empty when nothing is wanting.
QString missingTerritoryText(const LoadedSheets &sheets);
