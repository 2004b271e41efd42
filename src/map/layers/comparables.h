// Draws the comparables of the analyses, for the window and for reports alike.
#pragma once

#include "map/tiles/mapcanvas.h"

class AnalyzaList;
struct AnalyzaItem;

// The outlines of what was sold, and a circle with the comparable's number where it lies.
void DrawNumberedPoint(MapCanvas &canvas, const AnalyzaItem &item, int diameter, QRgb colour);

// All that aren't switched off, in the colours of their lists.
void drawComparables(MapCanvas &canvas, const std::vector<const AnalyzaList *> &lists, int diameter);
