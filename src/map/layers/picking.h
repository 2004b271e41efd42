// What a click on the map selects: a valued property, otherwise recorded sales and any parcel of the register.
#pragma once

#include "map/layers/mapstate.h"
#include "map/tiles/tilewindow.h"

class LoadedSheets;

// Fills the selection and the highlight, and tells the other views. It may load the area first, in a job. The map
// shows those tiles.
void selectAt(MapState &state, const LoadedSheets &sheets, const geo::Point &point, const TileWindow &shown);

// Selects a parcel that was searched for, and sends the map there.
void selectFoundParcel(MapState &state, quint32 KU, const CUZK_RUIAN_Parcela &parcel);
