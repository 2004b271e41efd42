#include "views/map/mapwidget.h"

#include "foundation/notices.h"
#include "views/map/overlays.h"

#include <QMouseEvent>
#include <QPainter>

MapWidget::MapWidget(int closestZoom, QWidget *parent)
    : QWidget(parent)
    , view(closestZoom)
{
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::StrongFocus);

    constexpr int glideMilliseconds = 140;
    glide.setDuration(glideMilliseconds);
    glide.setEasingCurve(QEasingCurve::OutCubic);
    glide.setEndValue(1.0);
    connect(&glide, &QVariantAnimation::valueChanged, this, qOverload<>(&QWidget::update));
    connect(&map, &LiveMap::changed, this, qOverload<>(&QWidget::update));
    notices::receive(Notice::MapTilesDeleted, this, [this] { map.reload(); });
}

void MapWidget::redraw()
{
    dirty = true;
    update();
}

// ---- painting

void MapWidget::composeIfChanged()
{
    if (dirty)
        prepare();
    const std::pair wanted(view.window(), devicePixelRatioF());
    if (std::exchange(dirty, false) || wanted != composed)
        map.show(draw(wanted.first), wanted.second);
    composed = wanted;
}

double MapWidget::glideScale() const
{
    return glide.state() == QAbstractAnimation::Running ? glide.currentValue().toDouble() : 1;
}

void MapWidget::paintEvent(QPaintEvent *)
{
    const double scale = glideScale();
    // On the way closer only the former picture fills the window, and the levels passed need no tiles.
    if (scale >= 1 || dirty)
        composeIfChanged();

    QPainter painter(this);
    const QPointF centre = glideCentre;
    const QTransform gliding =
        QTransform::fromTranslate(centre.x() * (1 - scale), centre.y() * (1 - scale)).scale(scale, scale);
    const QRect part = gliding.inverted().mapRect(QRectF(rect())).toAlignedRect();
    painter.setTransform(gliding);
    painter.translate(part.topLeft());
    map.paint(painter, view.zoom(), part.translated(view.pixels().topLeft()));
    painter.resetTransform();

    paintOver(painter);
    map.paintCaptions(painter, rect());
    paintWarning(painter, rect(), warning());
}

// When a pane opens beside the map, what the mouse points at stays there, or comes out from under the pane.
void MapWidget::resizeEvent(QResizeEvent *event)
{
    const QPoint corner = view.pixels().topLeft();
    view.resize(size());
    if (!underMouse() || !event->oldSize().isValid())
        return;
    const QPoint mouse = mapFromGlobal(QCursor::pos());
    const QPoint covered(std::max(mouse.x() - width() * 9 / 10, 0), std::max(mouse.y() - height() * 9 / 10, 0));
    view.drag(view.pixels().topLeft() - corner - covered);
}

// ---- zooming

void MapWidget::ZoomAt(int direction, const QPoint &place)
{
    if (isHeld() || !view.ZoomAt(direction, place))
        return;
    const double scale = glideScale();
    glide.stop();
    glideCentre = place;
    glide.setStartValue(std::ldexp(scale, -direction));
    glide.start();
    update();
}

void MapWidget::wheelEvent(QWheelEvent *event)
{
    constexpr int notch = QWheelEvent::DefaultDeltasPerStep;
    wheelRest += event->angleDelta().y();
    while (std::abs(wheelRest) >= notch) {
        const int direction = wheelRest > 0 ? 1 : -1;
        wheelRest -= direction * notch;
        ZoomAt(direction, event->position().toPoint());
    }
}

// ---- dragging and clicking

void MapWidget::mousePressEvent(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton && !isHeld())
        drag = {event->pos(), event->pos()};
}

void MapWidget::mouseMoveEvent(QMouseEvent *event)
{
    constexpr int clickReach = 4; // pixels
    if (!drag || isHeld() || !(event->buttons() & Qt::LeftButton))
        return;
    const QPoint way = event->pos() - drag->start;
    if (!drag->moved && std::max(std::abs(way.x()), std::abs(way.y())) <= clickReach)
        return;
    if (!std::exchange(drag->moved, true))
        setCursor(Qt::ClosedHandCursor);
    view.drag(event->pos() - std::exchange(drag->last, event->pos()));
    update();
}

void MapWidget::mouseReleaseEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    const std::optional<Drag> ended = std::exchange(drag, {});
    if (!ended || isHeld())
        return;
    unsetCursor();
    if (!ended->moved)
        clicked(event->pos());
}

void MapWidget::keyPressEvent(QKeyEvent *event)
{
    const auto move = [this](int right, int down) {
        constexpr int step = 64; // pixels
        if (!isHeld())
            view.drag(-step * QPoint(right, down));
        update();
    };
    switch (event->key()) {
    case Qt::Key_Left: return move(-1, 0);
    case Qt::Key_Right: return move(1, 0);
    case Qt::Key_Up: return move(0, -1);
    case Qt::Key_Down: return move(0, 1);
    case Qt::Key_Plus: return ZoomAt(1, rect().center());
    case Qt::Key_Minus: return ZoomAt(-1, rect().center());
    default: QWidget::keyPressEvent(event);
    }
}
