#include "views/map/mapview.h"

#include "foundation/joined.h"
#include "map/layers/datalayers.h"
#include "map/layers/picking.h"
#include "map/layers/routeediting.h"
#include "toolkit/forms/messagebox.h"
#include "toolkit/frame/commandids.h"
#include "valuation/access.h"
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
    : MapWidget(Viewport::closestZoom, parent)
    , program(program)
{
    ribbonCategory = ID_MAPA_N;
    addLayerCommands(commands, program);
    addViewCommands();
    addToolCommands();
    addStatusCommands();
    if (!g_MapState.center_box)
        g_MapState.centerOn(firstPlace(*g_Posudek.sheets));
}

void ViewMap2::refresh()
{
    if (mouseTool.kind() == MapTool::Cutout && !g_Posudek.pristupy->find(cutoutRoute))
        setTool(MapTool::None);
    redraw();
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
    stopGliding();
    view.centerOn(*box, roofs ? Viewport::closestZoom : Viewport::usualZoom);
    program.refresh();
}

void ViewMap2::prepare()
{
    serveCenterRequest();
    territoryWarning = missingTerritoryText(*g_Posudek.sheets);
}

MapCanvas ViewMap2::draw(const TileWindow &window)
{
    return drawMap(g_MapState, g_Posudek, window);
}

QString ViewMap2::warning() const
{
    return joined({territoryWarning, MapWidget::warning()}, "\n");
}

void ViewMap2::paintOver(QPainter &painter)
{
    paintTool(painter, mouseTool, view);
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
    if (!isHeld() && direction > 0 && view.zoom() >= Viewport::usualZoom)
        explainCloseZoomsOnce();
    MapWidget::ZoomAt(direction, place);
    program.refresh();
}

// ---- mouse and keyboard

void ViewMap2::setTool(MapTool::Kind tool)
{
    mouseTool = tool;
    setMouseTracking(mouseTool.isActive());
    setCursor(mouseTool.isActive() ? Qt::CrossCursor : Qt::ArrowCursor);
    if (mouseTool.isActive())
        setFocus(); // for Esc
    update();
}

void ViewMap2::mousePressEvent(QMouseEvent *event)
{
    if (!mouseTool.isActive() || event->button() != Qt::LeftButton)
        return MapWidget::mousePressEvent(event);
    mouseTool.press(view, event->pos());
    if (const std::optional<geo::Box> box = mouseTool.cutout()) {
        setTool(MapTool::None);
        setCutout(g_Posudek, cutoutRoute, *box);
    }
    update();
}

void ViewMap2::mouseMoveEvent(QMouseEvent *event)
{
    if (mouseTool.state() != MapTool::Drawing)
        return MapWidget::mouseMoveEvent(event);
    mouseTool.moveTo(view, event->pos());
    update();
}

void ViewMap2::clicked(const QPoint &place)
{
    selectAt(g_MapState, *g_Posudek.sheets, view.pointAt(place), view.window());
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
    if (event->key() == Qt::Key_Escape)
        setTool(MapTool::None);
    else
        MapWidget::keyPressEvent(event);
}
