#include "views/map/overlays.h"

#include "map/layers/maptool.h"
#include "map/tiles/captions.h"
#include "toolkit/look/look.h"

#include <QPainter>

static void paintLines(QPainter &painter, const MapTool &tool, const QPolygonF &places)
{
    if (tool.kind() == MapTool::Cutout)
        painter.drawRect(places.boundingRect());
    else if (tool.state() == MapTool::Closed)
        painter.drawPolygon(places);
    else
        painter.drawPolyline(places);
    if (tool.kind() == MapTool::Radius) {
        const double radius = QLineF(places.first(), places.last()).length();
        painter.drawEllipse(places.first(), radius, radius);
    }
    // Where the area is closed.
    if (tool.kind() == MapTool::Area && tool.state() == MapTool::Drawing)
        painter.drawEllipse(places.first(), 4, 4);
}

void paintTool(QPainter &painter, const MapTool &tool, const Viewport &view)
{
    if (tool.state() == MapTool::Idle)
        return;
    QPolygonF places;
    for (const geo::Point &point : tool.points())
        places += view.placeOf(point);
    const auto pen = [](const QColor &colour, int width) {
        return QPen(colour, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin);
    };
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // A light rim keeps the line in sight on a dark photograph.
    painter.setPen(pen(look::colour(look::Colour::Sheet), MapTool::width + 2));
    paintLines(painter, tool, places);
    painter.setPen(pen(QColor::fromRgba(MapTool::colour), MapTool::width));
    if (tool.state() == MapTool::Closed)
        painter.setBrush(QColor::fromRgba(MapTool::areaColour));
    paintLines(painter, tool, places);
    painter.restore();

    const QImage label = BuildLabel(tool.label(), {.pixelRatio = painter.device()->devicePixelRatioF()});
    const QSize room = view.pixels().size() - label.deviceIndependentSize().toSize();
    painter.drawImage(QPoint(room.width() / 2, room.height()), label);
}

void paintWarning(QPainter &painter, const QRect &area, const QString &text)
{
    if (text.isEmpty())
        return;
    constexpr QMargins padding(12, 6, 12, 6), outside(look::spacing, look::spacing, look::spacing, look::spacing);
    constexpr int flags = Qt::AlignHCenter | Qt::TextWordWrap, corner = 4;
    const QRect place = painter.boundingRect(area - outside - padding, flags, text);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(look::colour(look::Colour::WarningLine));
    painter.setBrush(look::colour(look::Colour::WarningGround));
    painter.drawRoundedRect(QRectF(place + padding).translated(0.5, 0.5), corner, corner);
    painter.setPen(look::colour(look::Colour::Text));
    painter.drawText(place, flags, text);
    painter.restore();
}
