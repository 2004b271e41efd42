// The two pictures of a building's photovoltaic report. Any number of them may be drawn at once.
#pragma once

#include "map/pictures/mappicture.h"
#include "portfolio/solar/solarrecord.h"

struct CUZK_RUIAN_Stavba;

// Where the building stands: its outline on the OpenStreetMap.
MapPicture renderBuildingMap(const Solar_Nem &record, const CUZK_RUIAN_Stavba &building, const PictureFile &file);
// Its roofs on the orthophoto with the panels that aren't switched off, and without any when the roof was rejected.
MapPicture renderRoofPicture(const Solar_Nem &record, const PictureFile &file);
