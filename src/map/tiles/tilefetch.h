// The two ways in which tiles get from a server into the cache. Only a readable picture of the size that was asked for
// is taken: anything else would pass for "no flood here" for a year.
#pragma once

#include "map/tiles/downloadqueue.h"
#include "map/tiles/tilecache.h"

Download tileDownload(const TileCache &cache, const LayerInfo &layer, const Tile &tile);
// One picture of the whole window, from which the tiles that are missing are cut.
Download pictureDownload(const TileCache &cache, const LayerInfo &layer, const TileWindow &window);
