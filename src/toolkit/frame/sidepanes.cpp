#include "toolkit/frame/sidepanes.h"

#include <QDockWidget>
#include <QEvent>
#include <QMainWindow>
#include <QSettings>
#include <QToolBar>

#include <algorithm>

static constexpr int widest = 300;
static constexpr double partOfWindow = 0.175;
static constexpr char setting[] = "Window/paneWidths";

SidePanes::SidePanes(QMainWindow *window)
    : QObject(window)
    , window(window)
{
    window->installEventFilter(this);
}

void SidePanes::add(QDockWidget *pane)
{
    given[pane] = widest;
    window->resizeDocks({pane}, {widest}, Qt::Horizontal);
    // It has its width once the window is laid out with it.
    connect(pane, &QDockWidget::visibilityChanged, this, &SidePanes::fit, Qt::QueuedConnection);
}

bool SidePanes::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        QMetaObject::invokeMethod(this, &SidePanes::fit, Qt::QueuedConnection);
    return false;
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
    for (auto [pane, last] : given.asKeyValueRange()) {
        const int width = std::clamp(int(window->width() * partOfWindow), leastWidthOf(*pane), widest);
        if (pane->isVisible() && !pane->isFloating() && pane->width() == last && last != width) {
            window->resizeDocks({pane}, {width}, Qt::Horizontal);
            last = width;
        }
    }
}

void SidePanes::save(QSettings &settings) const
{
    QVariantMap widths;
    for (const auto &[pane, width] : given.asKeyValueRange())
        widths[pane->objectName()] = width;
    settings.setValue(setting, widths);
}

void SidePanes::restore(const QSettings &settings)
{
    const QVariantMap widths = settings.value(setting).toMap();
    for (auto [pane, width] : given.asKeyValueRange())
        width = widths.value(pane->objectName(), widest).toInt();
}
