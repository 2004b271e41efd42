#include "toolkit/forms/piechart.h"

#include "toolkit/look/look.h"
#include "toolkit/look/seriescolours.h"

#include <QPainter>
#include <QPainterPath>

#include <cmath>
#include <numbers>

static constexpr int titleHeight = 44;
static constexpr double bend = 10;     // so far a line leaves the pie before it turns to its label
static constexpr double labelGap = 36; // between the pie and the labels

PieChart::PieChart(const QString &title, QWidget *parent)
    : QWidget(parent)
    , title(title)
{
    setAccessibleName(title);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void PieChart::setSlices(std::vector<Slice> shown)
{
    parts = std::move(shown);
    borders = {0};
    for (const Slice &slice : parts)
        borders.push_back(borders.back() + slice.value);
    const double total = borders.back();
    for (double &border : borders)
        border = total > 0 ? border / total : 0;
    update();
}

void PieChart::setEmptyText(const QString &text)
{
    emptyText = text;
    update();
}

QRectF PieChart::plotArea() const
{
    return QRectF(rect()).adjusted(look::spacing, titleHeight, -look::spacing, -look::spacing);
}

double PieChart::labelWidth() const
{
    int width = 0;
    for (const Slice &slice : parts)
        width = std::max(width, fontMetrics().horizontalAdvance(slice.label) + 1);
    return width;
}

QRectF PieChart::pie() const
{
    const QRectF area = plotArea();
    const double diameter = std::min(area.width() - 2 * (labelWidth() + labelGap), area.height() - 4 * bend);
    QRectF circle(QPointF(), QSizeF(diameter, diameter).expandedTo({1, 1}));
    circle.moveCenter(area.center());
    return circle;
}

QPointF PieChart::middleOfRim(std::size_t slice, double beyond) const
{
    const QRectF circle = pie();
    const double angle = (borders[slice] + borders[slice + 1]) * std::numbers::pi;
    return circle.center() + QPointF(std::sin(angle), -std::cos(angle)) * (circle.width() / 2 + beyond);
}

// Moves labels that stand below each other apart, and keeps them between top and bottom.
static void spread(const std::vector<QRectF *> &column, double top, double bottom)
{
    for (QRectF *place : column) {
        place->moveTop(std::max(place->top(), top));
        top = place->bottom();
    }
    for (auto place = column.rbegin(); place != column.rend(); ++place) {
        (*place)->moveBottom(std::min((*place)->bottom(), bottom));
        bottom = (*place)->top();
    }
}

std::vector<QRectF> PieChart::labelPlaces() const
{
    const QRectF circle = pie();
    std::vector<QRectF> places(parts.size(), QRectF(0, 0, labelWidth(), fontMetrics().height() + 4));
    std::vector<QRectF *> left, right; // from top to bottom
    for (std::size_t slice = 0; slice < parts.size(); ++slice) {
        QRectF &place = places[slice];
        const QPointF anchor = middleOfRim(slice, bend);
        place.moveTop(std::round(anchor.y() - place.height() / 2));
        if (anchor.x() >= circle.center().x()) {
            place.moveLeft(circle.right() + labelGap);
            right.push_back(&place);
        } else {
            place.moveRight(circle.left() - labelGap);
            left.insert(left.begin(), &place);
        }
    }
    for (const auto &column : {left, right})
        spread(column, plotArea().top(), plotArea().bottom());
    return places;
}

void PieChart::paintSlices(QPainter &painter) const
{
    constexpr double top = 90, clockwise = -360, thinnestWithRim = 0.005;
    const QRectF circle = pie();
    for (std::size_t slice = 0; slice < parts.size(); ++slice) {
        const double turns = borders[slice + 1] - borders[slice];
        QPainterPath path(circle.center());
        path.arcTo(circle, top + clockwise * borders[slice], clockwise * turns);
        path.closeSubpath();
        painter.fillPath(path, look::seriesColour(slice));
        if (parts.size() > 1 && turns >= thinnestWithRim) // a rim would be all that is seen of a thinner one
            painter.strokePath(path, QPen(look::colour(look::Colour::Sheet), 1));
    }
}

void PieChart::paintLabels(QPainter &painter) const
{
    const std::vector<QRectF> places = labelPlaces();
    for (std::size_t slice = 0; slice < parts.size(); ++slice) {
        const QRectF &place = places[slice];
        const bool isRight = place.left() > pie().center().x();
        const QPointF end(isRight ? place.left() - look::spacing : place.right() + look::spacing, place.center().y());
        painter.setPen(look::seriesColour(slice));
        painter.setBrush(look::seriesColour(slice));
        painter.drawPolyline(QPolygonF({middleOfRim(slice), middleOfRim(slice, bend), end}));
        painter.drawEllipse(end, 3, 3);
        painter.setPen(look::colour(look::Colour::Text));
        painter.drawText(place, Qt::AlignVCenter | (isRight ? Qt::AlignLeft : Qt::AlignRight), parts[slice].label);
    }
}

void PieChart::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), look::colour(look::Colour::Sheet));
    painter.setPen(look::colour(look::Colour::Border));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    painter.setRenderHint(QPainter::Antialiasing);
    if (parts.empty()) {
        painter.setPen(look::colour(look::Colour::Muted));
        painter.drawText(plotArea(), Qt::AlignCenter | Qt::TextWordWrap, emptyText);
    }
    paintSlices(painter);
    paintLabels(painter);

    QFont heading = font();
    heading.setWeight(QFont::DemiBold);
    painter.setFont(heading);
    painter.setPen(look::colour(look::Colour::Text));
    painter.drawText(QRect(0, 0, width(), titleHeight), Qt::AlignCenter, title);
}
