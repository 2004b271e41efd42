#include "toolkit/forms/openinput.h"

#include "foundation/user.h"
#include "toolkit/look/look.h"

#include <QAction>
#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QScrollArea>
#include <QTabBar>
#include <QTimer>

static constexpr char exemptProperty[] = "exemptFromInput";

// Mostly one or none; each window may have its own.
static QList<QPointer<OpenInput>> openInputs;

// Goes on while the action returns true. Any action may close the others.
template <class Action> static bool eachInput(const QWidget *within, Action action)
{
    for (const QPointer<OpenInput> &input : QList(openInputs))
        if (input && (!within || within->isAncestorOf(input->box())) && !action(*input))
            return false;
    return true;
}

bool takeOverInput(const QWidget *within)
{
    return eachInput(within, [](OpenInput &input) { return input.takeOver(); });
}

bool storeInput()
{
    return eachInput(nullptr, [](OpenInput &input) {
        if (!input.problem().isEmpty())
            return input.takeOver();
        input.keepForGood();
        return true;
    });
}

void keepInput()
{
    eachInput(nullptr, [](OpenInput &input) {
        input.keep();
        return true;
    });
}

bool hasNewInput()
{
    return !eachInput(nullptr, [](const OpenInput &input) {
        const auto *line = qobject_cast<const QLineEdit *>(input.box());
        return !line || !line->isModified();
    });
}

void abandonInput(const QWidget *within)
{
    eachInput(within, [](OpenInput &input) {
        if (input.problem().isEmpty())
            return input.takeOver();
        input.drop();
        return true;
    });
}

void exemptFromInput(QWidget *button)
{
    button->setProperty(exemptProperty, true);
    button->setFocusPolicy(Qt::TabFocus); // a click leaves no box
}

void exemptFromInput(QAction *action)
{
    action->setProperty(exemptProperty, true);
}

void bringIntoSight(QWidget *control)
{
    for (QWidget *parent = control->parentWidget(); parent; parent = parent->parentWidget())
        if (auto *scrolled = qobject_cast<QScrollArea *>(parent))
            scrolled->ensureWidgetVisible(control);
}

// ---- one input

OpenInput::~OpenInput()
{
    openInputs.removeOne(this);
}

void OpenInput::open()
{
    if (isOpen())
        return;
    state = State::Open;
    openInputs += this;
    qApp->installEventFilter(this);
}

void OpenInput::close()
{
    state = State::Closed;
    openInputs.removeOne(this);
    qApp->removeEventFilter(this);
    if (widget && widget->property("refused").toBool())
        look::restyle(widget, "refused", false);
}

// False when whoever heard of the value has ended the input.
bool OpenInput::write(bool typed)
{
    const QPointer<OpenInput> self(this);
    state = State::Storing;
    if (typed)
        store();
    else
        restore();
    if (!self || state != State::Storing)
        return false;
    state = State::Open;
    if (auto *line = qobject_cast<QLineEdit *>(box()); line && typed)
        line->setModified(false);
    return true;
}

void OpenInput::end()
{
    close();
    finish();
}

bool OpenInput::takeOver()
{
    if (state != State::Open)
        return state != State::Refusing;
    const QString reason = problem();
    const bool isStillOpen = write(reason.isEmpty());
    if (isStillOpen && reason.isEmpty())
        end();
    else if (isStillOpen)
        refuse(reason);
    return reason.isEmpty();
}

void OpenInput::keep()
{
    if (state == State::Open)
        write(problem().isEmpty());
}

void OpenInput::keepForGood()
{
    if (state == State::Open && write(true))
        settle();
}

void OpenInput::drop()
{
    if (state == State::Open && write(false))
        end();
}

void OpenInput::refuse(const QString &reason)
{
    if (!widget->isVisible() || !widget->isEnabled()) { // the program has taken the box away
        end();
        user::warn(reason + "\r\n\r\nZůstává původní hodnota.");
        return;
    }
    const QPointer<OpenInput> self(this);
    state = State::Refusing;
    look::restyle(widget, "refused", true);
    enter();
    user::warn(reason);
    if (self && state == State::Refusing) {
        state = State::Open;
        enter();
    }
}

void OpenInput::enter()
{
    widget->activateWindow();
    widget->setFocus();
    reveal();
    bringIntoSight(widget);
}

// ---- a click that ends it

// Whoever hears of the value may ask the user something. The click that led there is then over before anything has been
// pressed, and nobody has got its release.
static void release(QObject *target, const QMouseEvent &press)
{
    QCoreApplication::postEvent(target, new QMouseEvent(QEvent::MouseButtonRelease, press.position(),
                                                        press.scenePosition(), press.globalPosition(), press.button(),
                                                        Qt::NoButton, press.modifiers()));
}

// Waits for the press that follows the change of the focus at once.
class LostRelease : public QObject {
public:
    LostRelease()
    {
        qApp->installEventFilter(this);
        deleteLater();
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() == QEvent::MouseButtonPress && watched->isWidgetType()) {
            release(watched, *static_cast<QMouseEvent *>(event));
            qApp->removeEventFilter(this);
        }
        return false;
    }
};

// ---- what ends it

// Who only looks into another window or opens a menu comes back to his text.
void OpenInput::focusLost(const QFocusEvent &event)
{
    if (event.reason() == Qt::PopupFocusReason || QApplication::activePopupWidget())
        return;
    if (event.reason() == Qt::ActiveWindowFocusReason)
        return keep();
    if (problem().isEmpty()) {
        const bool isClick = QGuiApplication::mouseButtons();
        takeOver();
        if (isClick && !QGuiApplication::mouseButtons())
            new LostRelease;
        return;
    }
    // The focus is still on its way. Whatever took it may refuse the text first, and then brings it back.
    QTimer::singleShot(0, this, [this] {
        if (widget->window()->focusWidget() != widget)
            takeOver();
    });
}

// A shortcut, a click outside the box, or the wheel that turns to another tab.
bool OpenInput::leadsAway(const QObject *watched, const QEvent &event) const
{
    const auto *target = qobject_cast<const QWidget *>(watched);
    switch (event.type()) {
    case QEvent::Shortcut: break;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        if (!target || widget->isAncestorOf(target))
            return false;
        break;
    case QEvent::Wheel:
        if (!qobject_cast<const QTabBar *>(target))
            return false;
        break;
    default: return false;
    }
    const QWidget *modal = QApplication::activeModalWidget();
    return !watched->property(exemptProperty).toBool() && !QApplication::activePopupWidget()
           && (!modal || modal == widget->window());
}

// Hears the events of the whole program while the input is open.
bool OpenInput::eventFilter(QObject *watched, QEvent *event)
{
    if (state != State::Open)
        return false;
    if (watched == widget && event->type() == QEvent::FocusOut)
        focusLost(*static_cast<QFocusEvent *>(event));
    else if (leadsAway(watched, *event)) {
        const QPointer<QObject> target(watched);
        const bool isClick = event->type() == QEvent::MouseButtonPress && QGuiApplication::mouseButtons();
        if (!takeOver() || !target)
            return true;
        if (isClick && !QGuiApplication::mouseButtons())
            release(target, *static_cast<QMouseEvent *>(event));
    }
    return false;
}
