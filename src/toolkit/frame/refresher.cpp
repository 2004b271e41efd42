#include "toolkit/frame/refresher.h"

#include <QEvent>
#include <QWidget>

Refresher::Refresher(QWidget &widget, std::function<void()> refresh)
    : QObject(&widget)
    , widget(widget)
    , refresh(std::move(refresh))
{
    widget.installEventFilter(this);
}

void Refresher::request()
{
    if (widget.isVisible())
        refreshNow();
    else
        stale = true;
}

void Refresher::refreshNow()
{
    stale = false;
    refresh();
}

bool Refresher::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Show && stale)
        refreshNow();
    return false;
}
