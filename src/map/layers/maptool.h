// What the mouse draws on the map in place of moving it: measurements, and the cut-out of an access route's maps.
#pragma once

#include "map/layers/viewport.h"

#include <QRgb>

#include <optional>

class MapTool {
public:
    enum Kind { None, Distance, Radius, Area, Cutout };
    enum State { Idle, Drawing, Closed };
    static constexpr QRgb colour = 0xFF00008B, areaColour = 0x4000008B;
    static constexpr int width = 3;

    MapTool(Kind kind = None)
        : tool(kind)
    {
    }

    Kind kind() const { return tool; }
    bool isActive() const { return tool != None; }
    State state() const { return progress; }

    void press(const Viewport &view, const QPoint &place);
    void moveTo(const Viewport &view, const QPoint &place);

    // Those that were clicked, and while drawing goes on the one under the mouse.
    const geo::Ring &points() const { return line; }
    // " 1 250 m ", " 913 m2 "; empty while there is nothing to tell.
    QString label() const;
    // The rectangle of a cut-out, once its second corner was clicked.
    std::optional<geo::Box> cutout() const;

private:
    bool closesArea(const Viewport &view, const QPoint &place) const;

    Kind tool;
    State progress = Idle;
    geo::Ring line;
};
