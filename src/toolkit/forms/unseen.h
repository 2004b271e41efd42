// For the `event` of scroll areas, which lay out all that is in them whenever a widget above them changes their style.
#pragma once

#include <QEvent>
#include <QWidget>

// While nobody sees the area, that can wait: being shown lays it out.
inline bool needsNoLayout(const QWidget &area, const QEvent &event)
{
    return event.type() == QEvent::StyleChange && !area.isVisible();
}
