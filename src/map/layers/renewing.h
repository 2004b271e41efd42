// Has the cadastral maps of a place fetched anew.
#pragma once

#include "map/tiles/tilecache.h"

// Deletes the cadastral map, the coloured boundaries and the easements of the window, at all zooms that show them.
void deleteCadastralTiles(const TileCache &cache, const TileWindow &window);
