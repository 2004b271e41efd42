#include "toolkit/forms/letterformenu.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTimer>

LetterForMenu::LetterForMenu(const QString &letter)
    : letter(letter)
{
    qApp->installEventFilter(this);
    QTimer::singleShot(0, this, [this] { deliver(); });
}

bool LetterForMenu::isLetter(const QKeyEvent &press)
{
    const auto command = press.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    const bool isCommand = command == Qt::ControlModifier || command == Qt::AltModifier; // both together are AltGr
    return !isCommand && !press.text().isEmpty() && press.text().front().isPrint();
}

// The letter goes before the keys that follow it. On a busy computer they are there already when the menu comes, and would
// choose something else.
bool LetterForMenu::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::KeyPress)
        deliver();
    return false;
}

void LetterForMenu::deliver()
{
    QWidget *menu = QApplication::activePopupWidget();
    if (!menu || letter.isEmpty())
        return;
    QKeyEvent press(QEvent::KeyPress, 0, Qt::NoModifier, std::exchange(letter, {}));
    QCoreApplication::sendEvent(menu, &press);
}
