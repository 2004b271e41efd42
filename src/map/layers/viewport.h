// The part of the world that the map's window shows. Places in the window count in pixels from its upper left corner.
#pragma once

#include "map/tiles/tilewindow.h"

#include <QString>

class Viewport {
public:
    static constexpr int farthestZoom = 10, closestZoom = 21;
    static constexpr int outlineZoom = 16;  // from here on properties have outlines, below it markers
    static constexpr int cadastreZoom = 17; // and the cadastral map is shown
    static constexpr int usualZoom = 19;    // the closest that all base maps have

    // In the middle of the country, from as far as can be. It will zoom no closer than that.
    explicit Viewport(int closest = closestZoom);

    int zoom() const { return level; }
    const QRect &pixels() const { return shown; } // of the world
    TileWindow window() const { return TileWindow::around(level, shown); }
    geo::Box box() const;
    // "1:4265 (Z17)"
    QString scaleCaption() const;

    geo::Point pointAt(const QPoint &place) const;
    QPointF placeOf(const geo::Point &point) const;

    // What is in the middle stays there.
    void resize(const QSize &size);
    // The map follows the mouse by that way.
    void drag(const QPoint &way);
    // One level closer for +1, farther for -1; what lies at the place stays there. False at the last level.
    bool ZoomAt(int direction, const QPoint &place);
    // Puts the box into the middle, as close as it fits between these zooms.
    void centerOn(const geo::Box &box, int closest = usualZoom, int farthest = farthestZoom);
    // Whether all of the box is in sight, and close enough for outlines.
    bool showsWell(const geo::Box &box) const;

private:
    void moveTo(const QPoint &corner);

    int closestLevel;
    int level = farthestZoom;
    QRect shown;
};
