#include "map/layers/maptool.h"

#include "foundation/geo/projections.h"
#include "foundation/number.h"

void MapTool::press(const Viewport &view, const QPoint &place)
{
    const geo::Point point = view.pointAt(place);
    if (progress != Drawing || tool == Distance || tool == Radius) {
        line = {point, point};
        progress = Drawing;
        return;
    }
    line.back() = point;
    if (tool == Cutout) {
        // A double click spans no rectangle.
        if (point.x != line.front().x && point.y != line.front().y)
            progress = Closed;
    } else if (closesArea(view, place)) {
        line.back() = line.front();
        progress = Closed;
    } else {
        line.push_back(point);
    }
}

bool MapTool::closesArea(const Viewport &view, const QPoint &place) const
{
    constexpr int reach = 5; // pixels
    const QPoint distance = view.placeOf(line.front()).toPoint() - place;
    return line.size() > 2 && std::abs(distance.x()) < reach && std::abs(distance.y()) < reach;
}

void MapTool::moveTo(const Viewport &view, const QPoint &place)
{
    if (progress == Drawing)
        line.back() = view.pointAt(place);
}

QString MapTool::label() const
{
    const auto rounded = [](double value) { return FormatGroupedInt64(std::llround(value)); };
    if (progress == Drawing && (tool == Distance || tool == Radius))
        return QString(" %1 m ").arg(rounded(geo::groundDistance(line.front(), line.back())));
    if (progress == Closed && tool == Area)
        return QString(" %1 m2 ").arg(rounded(geo::groundArea({{line, {}}})));
    return {};
}

std::optional<geo::Box> MapTool::cutout() const
{
    if (tool != Cutout || progress != Closed)
        return {};
    return geo::envelope(geo::Polygon{line, {}});
}
