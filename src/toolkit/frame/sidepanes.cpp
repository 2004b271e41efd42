#include "toolkit/frame/sidepanes.h"

#include <QDockWidget>
#include <QEvent>
#include <QMainWindow>
#include <QMouseEvent>
#include <QSettings>
#include <QToolBar>

#include <algorithm>
#include <utility>

static constexpr int widest = 300;
static constexpr double partOfWindow = 0.175;
static constexpr char setting[] = "Window/draggedPanes";

SidePanes::SidePanes(QMainWindow *window)
    : QObject(window)
    , window(window)
{
    window->installEventFilter(this);
}

void SidePanes::add(QDockWidget *pane)
{
    panes += pane;
    window->resizeDocks({pane}, {widest}, Qt::Horizontal);
    // It has its width once the window is laid out with it.
    connect(pane, &QDockWidget::visibilityChanged, this, &SidePanes::fit, Qt::QueuedConnection);
}

// A pane may also get another width because the window had no room for it, so only the mouse tells what the user wants.
bool SidePanes::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        QMetaObject::invokeMethod(this, &SidePanes::fit, Qt::QueuedConnection);
    else if (event->type() == QEvent::MouseButtonPress)
        noteWidths(static_cast<QMouseEvent *>(event)->position().toPoint());
    else if (event->type() == QEvent::MouseButtonRelease)
        noteDragged();
    return false;
}

void SidePanes::noteWidths(const QPoint &pressed)
{
    before.clear();
    if (window->childAt(pressed))
        return;
    for (QDockWidget *pane : panes)
        before[pane] = pane->width();
}

void SidePanes::noteDragged()
{
    for (const auto &[pane, width] : std::exchange(before, {}).asKeyValueRange())
        if (pane->width() != width && !dragged.contains(pane->objectName()))
            dragged += pane->objectName();
}

// All of its buttons stay in sight.
static int leastWidthOf(const QDockWidget &pane)
{
    int least = 200;
    for (const QToolBar *buttons : pane.findChildren<QToolBar *>())
        least = std::max(least, buttons->sizeHint().width());
    return std::min(least, widest);
}

void SidePanes::fit()
{
    for (QDockWidget *pane : panes) {
        const int width = std::clamp(int(window->width() * partOfWindow), leastWidthOf(*pane), widest);
        if (pane->isVisible() && !pane->isFloating() && !dragged.contains(pane->objectName()))
            window->resizeDocks({pane}, {width}, Qt::Horizontal);
    }
}

void SidePanes::save(QSettings &settings) const
{
    settings.setValue(setting, dragged);
}

void SidePanes::restore(const QSettings &settings)
{
    dragged = settings.value(setting).toStringList();
}
