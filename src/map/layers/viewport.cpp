#include "map/layers/viewport.h"

#include <algorithm>

static QPoint middleOf(const QSize &size)
{
    return {size.width() / 2, size.height() / 2};
}

Viewport::Viewport(int closest)
    : closestLevel(closest)
{
    constexpr geo::Point middleOfCountry{1'707'500, 6'402'000};
    shown = {worldPixel(middleOfCountry, level), QSize(0, 0)};
}

geo::Box Viewport::box() const
{
    return {pointAt({0, shown.height()}), pointAt({shown.width(), 0})};
}

QString Viewport::scaleCaption() const
{
    static constexpr int scales[closestZoom - farthestZoom + 1] = {545978, 272989, 136494, 68247, 34124, 17062,
                                                                   8531,   4265,   2133,   1066,  533,   267};
    return QString("1:%1 (Z%2)").arg(scales[level - farthestZoom]).arg(level);
}

geo::Point Viewport::pointAt(const QPoint &place) const
{
    return worldPoint(shown.topLeft() + place, level);
}

QPointF Viewport::placeOf(const geo::Point &point) const
{
    const geo::Point corner = pointAt({});
    return QPointF(point.x - corner.x, corner.y - point.y) / metresPerPixel(level);
}

void Viewport::moveTo(const QPoint &corner)
{
    const int world = tileSize << level;
    shown.moveTo(std::clamp(corner.x(), 0, world - shown.width()), std::clamp(corner.y(), 0, world - shown.height()));
}

void Viewport::resize(const QSize &size)
{
    const QPoint middle = shown.topLeft() + middleOf(shown.size());
    shown.setSize(size);
    moveTo(middle - middleOf(size));
}

void Viewport::drag(const QPoint &way)
{
    moveTo(shown.topLeft() - way);
}

bool Viewport::ZoomAt(int direction, const QPoint &place)
{
    if (level + direction < farthestZoom || level + direction > closestLevel)
        return false;
    level += direction;
    const QPoint before = shown.topLeft() + place;
    moveTo((direction > 0 ? before * 2 : QPoint(before.x() / 2, before.y() / 2)) - place);
    return true;
}

void Viewport::centerOn(const geo::Box &box, int closest, int farthest)
{
    level = closest;
    while (level > farthest && !fitsInto(shown.size(), box, level))
        --level;
    const geo::Point centre{(box.min.x + box.max.x) / 2, (box.min.y + box.max.y) / 2};
    moveTo(worldPixel(centre, level) - middleOf(shown.size()));
}

bool Viewport::showsWell(const geo::Box &other) const
{
    const bool hasArea = other.max.x > other.min.x && other.max.y > other.min.y;
    return level >= outlineZoom && hasArea && within(other.min, box()) && within(other.max, box());
}
