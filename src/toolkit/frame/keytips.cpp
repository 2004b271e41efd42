#include "toolkit/frame/keytips.h"

#include "toolkit/frame/ribbon.h"
#include "toolkit/frame/ribbonpage.h"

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
    if (!wasShown)
        return false;
    if (event.key() == Qt::Key_Escape && atCommands) {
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
    const QTabBar *tabs = ribbon.tabBar();
    for (int tab = 0; tab < tabs->count(); ++tab)
        add(tabs->tabText(tab), ribbon.tabBar(), tabs->tabRect(tab), [this, tab] {
            ribbon.tabBar()->setCurrentIndex(tab);
            ribbon.openPage();
            showCommands();
        });
}

static void use(QWidget *widget)
{
    if (auto *button = qobject_cast<QAbstractButton *>(widget)) {
        button->click();
        return;
    }
    widget->setFocus(Qt::ShortcutFocusReason);
    if (auto *box = qobject_cast<QComboBox *>(widget))
        box->showPopup();
}

static QString nameOf(QWidget *widget)
{
    const auto *button = qobject_cast<QAbstractButton *>(widget);
    return button ? button->text() : QString();
}

void KeyTips::showCommands()
{
    hide();
    atCommands = true;
    for (QWidget *stop : ribbon.page()->stops())
        add(nameOf(stop), stop, stop->rect(), [stop = QPointer(stop)] {
            if (stop)
                use(stop);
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

void KeyTips::add(const QString &text, QWidget *over, const QRect &place, std::function<void()> choose)
{
    const QChar key = freeKey(text);
    if (key.isNull())
        return;
    QWidget *window = over->window();
    auto *label = new QLabel(key, window);
    label->setProperty("look", "keytip");
    label->setAttribute(Qt::WA_TransparentForMouseEvents);
    label->adjustSize();
    const QPoint foot = over->mapTo(window, QPoint(place.center().x(), place.bottom()));
    label->move(foot - QPoint(label->width() / 2, label->height() - 4));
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
