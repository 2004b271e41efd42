// The maps of valued properties in reports: of all on an ownership sheet, of one, or of those under a pledge.
// Any number of them may be drawn at once.
#pragma once

#include "map/pictures/mappicture.h"
#include "valuation/open/pledges.h"

struct MapLook {
    MapLayer base = MapLayer::OpenStreetMap;
    MapOverlay overlay = MapOverlay::None;
    PrintedWidth width = PrintedWidth::Page; // 17.5 : 11.1 across a page, 4 : 3 across half of it
    quint32 metresAround = 20;
};

// There is nothing to show while the register knows none of the properties.
MapPicture renderSheetMap(const LV_Item &sheet, const MapLook &look, const PictureFile &file);
MapPicture renderPropertyMap(const LV_Item &sheet, const PropertyPointer &property, const MapLook &look,
                             const PictureFile &file);
// Red where the pledge ranks first, blue where another one goes before it.
MapPicture renderPledgeMap(const LV_Item &sheet, const ZastavyModel::Ranks &pledged, const MapLook &look,
                           const PictureFile &file);
