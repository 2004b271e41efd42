// What the map's window paints over the finished map.
#pragma once

class MapTool;
class QPainter;
class QRect;
class QString;
class Viewport;

// The lines of a tool, and what it has measured in the middle of the lower edge.
void paintTool(QPainter &painter, const MapTool &tool, const Viewport &view);
// Tells at the upper edge why something isn't shown.
void paintWarning(QPainter &painter, const QRect &area, const QString &text);
