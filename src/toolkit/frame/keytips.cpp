#include "toolkit/frame/keytips.h"

#include "toolkit/frame/ribbon.h"
#include "toolkit/frame/ribbonmeasures.h"
#include "toolkit/frame/ribbonpage.h"
#include "toolkit/frame/ribbonpanel.h"

#include <QAbstractButton>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLabel>
#include <QTabBar>

KeyTips::KeyTips(Ribbon &ribbon)
    : QObject(&ribbon)
    , ribbon(ribbon)
{
    QApplication::instance()->installEventFilter(this);
}

bool KeyTips::eventFilter(QObject *object, QEvent *event)
{
    if (!object->isWidgetType())
        return false;
    const bool here = QApplication::activeWindow() == ribbon.window() || !tips.empty();
    switch (event->type()) {
    case QEvent::ShortcutOverride:
        if (static_cast<QKeyEvent *>(event)->key() != Qt::Key_Alt)
            altAlone = false; // the key may be a shortcut's, which is never heard of as pressed
        if (tips.empty())
            return false;
        event->accept();
        return true;
    case QEvent::KeyPress: return here && keyPressed(*static_cast<QKeyEvent *>(event));
    case QEvent::KeyRelease:
        if (here && altAlone && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Alt) {
            altAlone = false;
            showCategories();
            return true;
        }
        return false;
    case QEvent::MouseButtonPress:
    case QEvent::WindowDeactivate:
        altAlone = false;
        if (event->type() == QEvent::MouseButtonPress || object == ribbon.window())
            hide();
        return false;
    default: return false;
    }
}

bool KeyTips::keyPressed(const QKeyEvent &event)
{
    const bool wasShown = !tips.empty();
    altAlone = event.key() == Qt::Key_Alt && event.modifiers() == Qt::AltModifier && !wasShown;
    if (event.key() == Qt::Key_F10 && event.modifiers() == Qt::NoModifier && !wasShown) {
        showCategories();
        return true;
    }
    const bool ends = event.key() == Qt::Key_Escape || event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
    if (slider && slider->hasFocus() && ends) {
        slider->clearFocus();
        if (beforeSlider)
            beforeSlider->setFocus();
        return true;
    }
    if (!wasShown)
        return false;
    if (event.key() == Qt::Key_Escape && atCommands) {
        if (QWidget *popup = QApplication::activePopupWidget())
            popup->close();
        showCategories();
        return true;
    }
    const QString typed = event.text().toUpper();
    std::function<void()> choose;
    for (const Tip &tip : tips)
        if (typed == tip.key)
            choose = tip.choose;
    const bool leaves = event.key() == Qt::Key_Escape || event.key() == Qt::Key_Alt || event.key() == Qt::Key_F10;
    if (choose || leaves)
        hide();
    if (choose)
        choose();
    return true;
}

void KeyTips::showCategories()
{
    hide();
    QApplication::instance()->installEventFilter(this); // anew, to hear Esc before a cell that is open
    const QTabBar *tabs = ribbon.tabBar();
    for (int tab = 0; tab < tabs->count(); ++tab) {
        const QRect place = tabs->tabRect(tab);
        add(tabs->tabText(tab), ribbon.tabBar(), {place.center().x(), place.bottom()}, [this, tab] {
            ribbon.tabBar()->setCurrentIndex(tab);
            ribbon.openPage();
            showCommands(ribbon.page()->stops());
        });
    }
}

void KeyTips::use(QWidget *widget)
{
    if (auto *button = qobject_cast<QAbstractButton *>(widget))
        button->click();
    else if (auto *box = qobject_cast<QComboBox *>(widget))
        box->showPopup();
    else {
        slider = widget;
        beforeSlider = QApplication::focusWidget();
        widget->setFocus(Qt::ShortcutFocusReason);
    }
}

static QString nameOf(QWidget *widget)
{
    const auto *button = qobject_cast<QAbstractButton *>(widget);
    return button ? button->text() : QString();
}

// Below the text of a large button, over the icon of a small one.
static QPoint tipPlace(const QWidget &widget)
{
    const bool large = widget.height() > 2 * ribbon::rowHeight;
    return large ? QPoint(widget.width() / 2, widget.height() + 4) : QPoint(14, widget.height() / 2);
}

void KeyTips::showCommands(const QList<QWidget *> &stops)
{
    hide();
    atCommands = true;
    for (QWidget *stop : stops)
        add(nameOf(stop), stop, tipPlace(*stop), [this, stop = QPointer(stop)] {
            if (!stop)
                return;
            const auto *panel = qobject_cast<const RibbonPanel *>(stop->parentWidget());
            use(stop);
            if (panel) // it was collapsed and has opened
                showCommands(panel->stops());
        });
}

// The first letter of the text that is still free, without its accent, or else any that is.
QChar KeyTips::freeKey(const QString &text) const
{
    const QString letters =
        text.normalized(QString::NormalizationForm_D).toUpper() + "ABCDEFGHIJKLMNOPQRSTUVWXYZ123456789";
    for (const QChar letter : letters) {
        const bool plain = (letter >= 'A' && letter <= 'Z') || (letter >= '1' && letter <= '9');
        const auto taken = [letter](const Tip &tip) { return tip.key == letter; };
        if (plain && std::none_of(tips.begin(), tips.end(), taken))
            return letter;
    }
    return {};
}

void KeyTips::add(const QString &text, QWidget *over, const QPoint &centre, std::function<void()> choose)
{
    const QChar key = freeKey(text);
    if (key.isNull())
        return;
    QWidget *window = over->window();
    auto *label = new QLabel(key, window);
    label->setProperty("look", "keytip");
    label->setAttribute(Qt::WA_TransparentForMouseEvents);
    label->adjustSize();
    label->move(over->mapTo(window, centre) - QPoint(label->width() / 2, label->height() / 2));
    label->show();
    tips.push_back({key, std::move(choose), label});
}

void KeyTips::hide()
{
    atCommands = false;
    for (const Tip &tip : tips)
        delete tip.label;
    tips.clear();
}
