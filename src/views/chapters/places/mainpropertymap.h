// What the maps of the chapters show that are about the main property's surroundings.
#pragma once

#include "map/pictures/chaptermaps.h"
#include "views/map/pictures/formmap.h"

using SurroundingsSketch = MapSketch (*)(const PosudekData &valuation, quint32 distance);

ShownMap surroundingsOfMainProperty(const QString &fileName, quint32 distance, SurroundingsSketch sketch);
