// The map of a comparable that a window would have drawn into a file. The forms have a widget for it (FormMap).
#pragma once

#include "map/pictures/backgroundmap.h"
#include "map/pictures/comparablemaps.h"

// As renderComparableMap, while the user goes on, unless the receiver is gone by then or has asked for that file anew.
void StartComparableMapRender(const AnalyzaItem &item, const ComparableLook &look, const QString &path,
                              QObject *receiver, BackgroundMap::Done done);
