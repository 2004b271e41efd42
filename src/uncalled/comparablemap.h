// The map of a comparable, drawn while the user goes on.
#pragma once

#include "map/pictures/backgroundmap.h"
#include "map/pictures/comparablemaps.h"

// As renderComparableMap. The receiver hears nothing when it is gone by then or has asked for that file anew.
void StartComparableMapRender(const AnalyzaItem &item, const ComparableLook &look, const QString &path,
                              QObject *receiver, BackgroundMap::Done done);
