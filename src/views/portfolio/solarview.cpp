#include "views/portfolio/solarview.h"

#include "foundation/notices.h"
#include "map/layers/solar.h"
#include "toolkit/frame/commandids.h"
#include "views/portfolio/solarbuilding.h"

#include <QMouseEvent>

static constexpr int closestZoom = 22, farthestZoom = 20; // at which a building is shown by itself

View_Solar2::Layers View_Solar2::layers;

View_Solar2::View_Solar2(QWidget *parent)
    : MapWidget(closestZoom, parent)
{
    ribbonCategory = ID_SOLAR_MAP;
    setFocusPolicy(Qt::TabFocus);
    addLayerCommands();
    addPanelCommands();
}

void View_Solar2::showBuilding()
{
    setMode(Mode::None);
    fitWanted = true;
    redraw();
}

// ---- coming and going

// A window that comes to the front only for a moment, while others close, selects nothing.
void View_Solar2::OnActivateView(bool active)
{
    isInFront = active;
    const auto select = [this] {
        if (isInFront)
            selectBuilding();
    };
    if (isInFront)
        QMetaObject::invokeMethod(this, select, Qt::QueuedConnection);
}

void View_Solar2::selectBuilding()
{
    if (g_SolarBuilding.property().isSet() && !g_SolarBuilding.isSelected())
        notices::send(Notice::SelectedCard, {.property = g_SolarBuilding.property()});
}

void View_Solar2::closeEvent(QCloseEvent *event)
{
    SaveCurrentSolarNem();
    MapWidget::closeEvent(event);
}

// ---- the picture

void View_Solar2::fit()
{
    constexpr double metresAround = 10, metresAroundEnlarged = 1;
    geo::Box box = g_SolarNem.box;
    if (geo::ExpandBox(box, layers.enlarged ? metresAroundEnlarged : metresAround))
        return;
    stopGliding();
    view.centerOn(box, closestZoom, farthestZoom);
    fitted = view.pixels();
}

// Not before painting: only then has a new window its size.
void View_Solar2::prepare()
{
    if (std::exchange(fitWanted, false))
        fit();
}

// The building goes on filling the window unless the user has moved or zoomed it.
void View_Solar2::resizeEvent(QResizeEvent *event)
{
    fitWanted |= view.pixels() == fitted;
    MapWidget::resizeEvent(event);
    if (fitWanted)
        redraw();
}

MapCanvas View_Solar2::draw(const TileWindow &window)
{
    MapCanvas canvas;
    const bool isShown = !g_SolarBuilding.isUnreadable();
    if (isShown)
        canvas.layers = {.BaseLayer = MapLayer::Orthophoto, .KnLayer = layers.cadastre};
    canvas.setWindow(window);
    if (isShown && layers.switchedOff)
        DrawSolarPanels(canvas, g_SolarNem, Panels::SwitchedOff);
    if (isShown && layers.active)
        DrawSolarPanels(canvas, g_SolarNem, Panels::Active);
    if (isShown && layers.roofs)
        drawRoofs(canvas, g_SolarNem);
    return canvas;
}

QString View_Solar2::warning() const
{
    return g_SolarBuilding.isUnreadable() ? "Chybná data - nelze zobrazit" : MapWidget::warning();
}

// ---- panels

bool View_Solar2::switchPanels(const QPoint &place, std::optional<bool> off)
{
    bool changed = false;
    for (Solar_Panel *panel : panelsAt(g_SolarNem, view.pointAt(place), view.window())) {
        const bool isSeen = panel->switchedOff ? layers.switchedOff : layers.active;
        const bool next = off.value_or(!panel->switchedOff);
        if (!isSeen || panel->switchedOff == next)
            continue;
        panel->switchedOff = next;
        changed = true;
    }
    return changed;
}

void View_Solar2::clicked(const QPoint &place)
{
    if (!switchPanels(place, {}))
        return;
    g_SolarBuilding.changed();
    redraw();
}

// A quick hand is told in leaps that are larger than a panel.
void View_Solar2::wipeTo(const QPoint &place)
{
    constexpr double stride = 4; // pixels
    const QLineF way(std::exchange(wipedTo, place).value_or(place), place);
    const int strides = std::max(int(std::ceil(way.length() / stride)), 1);
    bool changed = false;
    for (int i = 1; i <= strides; ++i)
        changed |= switchPanels(way.pointAt(double(i) / strides).toPoint(), mode == Mode::Remove);
    if (!changed)
        return;
    g_SolarBuilding.changed();
    redraw();
}

// ---- mouse and keyboard

void View_Solar2::setMode(Mode next)
{
    mode = next;
    wipedTo.reset();
    setCursor(mode == Mode::None ? Qt::ArrowCursor : Qt::CrossCursor);
}

// While one hand works on the roof, the other one stays in the list of properties and goes to the next.
void View_Solar2::mousePressEvent(QMouseEvent *event)
{
    if (!isInFront)
        setFocus(Qt::MouseFocusReason);
    selectBuilding();
    if (mode == Mode::None || event->button() != Qt::LeftButton)
        return MapWidget::mousePressEvent(event);
    wipedTo = event->pos();
}

void View_Solar2::mouseMoveEvent(QMouseEvent *event)
{
    if (!wipedTo)
        return MapWidget::mouseMoveEvent(event);
    wipeTo(event->pos());
}

void View_Solar2::mouseReleaseEvent(QMouseEvent *event)
{
    if (!wipedTo || event->button() != Qt::LeftButton)
        return MapWidget::mouseReleaseEvent(event);
    wipeTo(event->pos());
    wipedTo.reset();
}

void View_Solar2::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        setMode(Mode::None);
    else
        MapWidget::keyPressEvent(event);
}
