#include "views/map/mapview.h"

#include "map/layers/datalayers.h"
#include "map/layers/picking.h"
#include "map/layers/routeediting.h"
#include "toolkit/forms/messagebox.h"
#include "valuation/open/openvaluation.h"
#include "views/map/layercommands.h"
#include "views/map/overlays.h"
#include "views/map/routemenu.h"

#include <QMouseEvent>
#include <QPainter>

// A new window begins at the main property's area, unless it was opened for something else.
static geo::Box firstPlace(const LoadedSheets &sheets)
{
    return sheets.GetKUBox(sheets.GetMainKU());
}

ViewMap2::ViewMap2(Commands &program, QWidget *parent)
    : QWidget(parent)
    , program(program)
{
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::StrongFocus);
    ribbonCategory = ID_MAPA_N;
    addLayerCommands(commands, program);
    addViewCommands();
    addToolCommands();
    addStatusCommands();

    constexpr int glideMilliseconds = 140;
    glide.setDuration(glideMilliseconds);
    glide.setEasingCurve(QEasingCurve::OutCubic);
    glide.setEndValue(1.0);
    connect(&glide, &QVariantAnimation::valueChanged, this, qOverload<>(&QWidget::update));
    connect(&map, &LiveMap::changed, this, qOverload<>(&QWidget::update));
    if (!g_MapState.center_box)
        g_MapState.centerOn(firstPlace(*g_Posudek.sheets));
}

void ViewMap2::refresh()
{
    if (mouseTool.kind() == MapTool::Cutout && !g_Posudek.pristupy.find(cutoutRoute))
        setTool(MapTool::None);
    dirty = true;
    update();
}

// ---- painting

// Not before painting: only then has a new window its size.
void ViewMap2::serveCenterRequest()
{
    const std::optional<geo::Box> box = std::exchange(g_MapState.center_box, {});
    const bool roofs = showsRoofs(g_MapState, g_Posudek);
    if (!box || (!roofs && view.showsWell(*box)))
        return;
    if (roofs)
        g_MapState.base_map = MapLayer::Orthophoto;
    glide.stop();
    view.centerOn(*box, roofs ? Viewport::closestZoom : Viewport::usualZoom);
    program.refresh();
}

void ViewMap2::composeIfChanged()
{
    if (dirty) {
        serveCenterRequest();
        territoryWarning = missingTerritoryText(*g_Posudek.sheets);
    }
    const std::pair wanted(view.window(), devicePixelRatioF());
    if (std::exchange(dirty, false) || wanted != composed)
        map.show(drawMap(g_MapState, g_Posudek, wanted.first), wanted.second);
    composed = wanted;
}

double ViewMap2::glideScale() const
{
    return glide.state() == QAbstractAnimation::Running ? glide.currentValue().toDouble() : 1;
}

void ViewMap2::paintEvent(QPaintEvent *)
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

    paintTool(painter, mouseTool, view);
    map.paintCaptions(painter, rect());
    paintWarning(painter, rect(), warning());
}

void ViewMap2::resizeEvent(QResizeEvent *)
{
    view.resize(size());
}

// ---- zooming

static void explainCloseZoomsOnce()
{
    static bool isExplained = false;
    if (std::exchange(isExplained, true))
        return;
    showHint({.text =
                  "Na Zoom 20 a 21 se nezobrazuje OpenStreetMap ani Dibavod.\r\n\r\nSnímané rozlišení Ortofoto mapy "
                  "odpovídá detaily Zoom 20.\r\nNa Zoom 21 je ortofoto mapa zvětšená ale detaily navíc už nepřinese.",
              .caption = "Mapa Zoom 20, 21"},
             "Map_20_Info");
}

void ViewMap2::ZoomAt(int direction, const QPoint &place)
{
    if (mouseTool.isActive())
        return;
    if (direction > 0 && view.zoom() >= Viewport::usualZoom)
        explainCloseZoomsOnce();
    if (!view.ZoomAt(direction, place))
        return;
    const double scale = glideScale();
    glide.stop();
    glideCentre = place;
    glide.setStartValue(std::ldexp(scale, -direction));
    glide.start();
    update();
    program.refresh();
}

void ViewMap2::wheelEvent(QWheelEvent *event)
{
    constexpr int notch = QWheelEvent::DefaultDeltasPerStep;
    wheelRest += event->angleDelta().y();
    while (std::abs(wheelRest) >= notch) {
        const int direction = wheelRest > 0 ? 1 : -1;
        wheelRest -= direction * notch;
        ZoomAt(direction, event->position().toPoint());
    }
}

// ---- mouse and keyboard

void ViewMap2::setTool(MapTool::Kind tool)
{
    mouseTool = tool;
    drag.reset();
    setMouseTracking(mouseTool.isActive());
    setCursor(mouseTool.isActive() ? Qt::CrossCursor : Qt::ArrowCursor);
    if (mouseTool.isActive())
        setFocus(); // for Esc
    update();
}

void ViewMap2::mousePressEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    if (!mouseTool.isActive()) {
        drag = {event->pos(), event->pos()};
        return;
    }
    mouseTool.press(view, event->pos());
    if (const std::optional<geo::Box> box = mouseTool.cutout()) {
        setTool(MapTool::None);
        setCutout(g_Posudek, cutoutRoute, *box);
    }
    update();
}

void ViewMap2::mouseMoveEvent(QMouseEvent *event)
{
    constexpr int clickReach = 4; // pixels
    if (mouseTool.state() == MapTool::Drawing) {
        mouseTool.moveTo(view, event->pos());
        update();
    } else if (drag && event->buttons() & Qt::LeftButton) {
        const QPoint way = event->pos() - drag->start;
        if (!drag->moved && std::max(std::abs(way.x()), std::abs(way.y())) <= clickReach)
            return;
        if (!std::exchange(drag->moved, true))
            setCursor(Qt::ClosedHandCursor);
        view.drag(event->pos() - std::exchange(drag->last, event->pos()));
        update();
    }
}

void ViewMap2::mouseReleaseEvent(QMouseEvent *event)
{
    if (event->button() != Qt::LeftButton || !drag)
        return;
    unsetCursor();
    if (std::exchange(drag, {})->moved)
        return;
    selectAt(g_MapState, *g_Posudek.sheets, view.pointAt(event->pos()), view.zoom());
    refresh();
    program.refresh();
}

void ViewMap2::contextMenuEvent(QContextMenuEvent *event)
{
    const bool byKey = event->reason() == QContextMenuEvent::Keyboard && g_MapState.highlight_object;
    const geo::Point point = byKey ? g_MapState.highlight_object->Pos : view.pointAt(event->pos());
    showRouteMenu(point, byKey ? mapToGlobal(view.placeOf(point).toPoint()) : event->globalPos());
}

void ViewMap2::keyPressEvent(QKeyEvent *event)
{
    const auto move = [this](int right, int down) {
        constexpr int step = 64; // pixels
        if (!mouseTool.isActive())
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
    case Qt::Key_Escape: return setTool(MapTool::None);
    default: QWidget::keyPressEvent(event);
    }
}
