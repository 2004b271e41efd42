#include "toolkit/frame/openingkey.h"

#include <QApplication>
#include <QKeyEvent>
#include <QStyleHints>

OpeningKey::OpeningKey()
{
    QCoreApplication::instance()->installEventFilter(this);
}

void OpeningKey::opens(QWidget *view)
{
    if (!view->isAncestorOf(QApplication::focusWidget()))
        opened = view;
}

// What was pressed before the view could be seen was meant for what had opened it: at once, or while the program was busy
// with the opening, so that the press had to wait.
bool OpeningKey::isStillMeant(const QKeyEvent &press) const
{
    constexpr qint64 hasWaited = 50, slowestOpening = 10'000; // ms
    // Some window systems repeat a held key as a release and a press at the same instant.
    const bool isRepeated = press.isAutoRepeat() || (releasedAt && press.timestamp() - releasedAt <= 1);
    if (press.key() != key || isRepeated)
        return press.key() == key;
    if (pressedAt == 0) // it came from no keyboard
        return false;
    const auto later = qint64(press.timestamp() - pressedAt);
    return later < QGuiApplication::styleHints()->mouseDoubleClickInterval()
           || (later < slowestOpening && sincePress.elapsed() - later > hasWaited);
}

bool OpeningKey::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyRelease)
        releasedAt = static_cast<QKeyEvent *>(event)->timestamp();
    const auto *target = event->type() == QEvent::KeyPress ? qobject_cast<QWidget *>(watched) : nullptr;
    if (!target)
        return false;
    const auto &press = *static_cast<QKeyEvent *>(event);
    if (isStillMeant(press))
        return opened && (target == opened || opened->isAncestorOf(target));
    opened = nullptr;
    key = press.key();
    pressedAt = press.timestamp();
    sincePress.start();
    return false;
}
