#include "toolkit/forms/repeatguard.h"

#include <QKeyEvent>
#include <QPushButton>

namespace {

class RepeatGuard : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const bool isButton = qobject_cast<QPushButton *>(watched);
        if (event->type() == QEvent::MouseButtonDblClick)
            return isButton;
        if (event->type() == QEvent::KeyRelease)
            released = static_cast<QKeyEvent *>(event)->timestamp();
        if (event->type() == QEvent::ShortcutOverride && isRepeat(*static_cast<QKeyEvent *>(event))) {
            event->accept(); // no shortcut's
            return true;
        }
        if (event->type() != QEvent::KeyPress || !isRepeat(*static_cast<QKeyEvent *>(event)))
            return false;
        const int key = static_cast<QKeyEvent *>(event)->key();
        const bool isTyping = key != Qt::Key_Return && key != Qt::Key_Enter && key != Qt::Key_Escape;
        return !isTyping || isButton || watched == parent();
    }

private:
    // Some window systems repeat a key as a release and a press at the same instant, and a busy Qt takes that for a
    // new press.
    bool isRepeat(const QKeyEvent &press) const
    {
        constexpr quint64 instant = 1; // ms
        return press.isAutoRepeat() || (released && press.timestamp() - released <= instant);
    }

    quint64 released = 0;
};

} // namespace

void ignoreRepeats(QWidget &window)
{
    auto *guard = new RepeatGuard(&window);
    window.installEventFilter(guard);
    for (QWidget *part : window.findChildren<QWidget *>())
        part->installEventFilter(guard);
}
