#include "toolkit/forms/menu.h"

#include "toolkit/look/look.h"

#include <QApplication>
#include <QKeyEvent>

// A text as it stands: a single & would underline the next letter.
static QString literal(const QString &text)
{
    return QString(text).replace('&', "&&");
}

ChoiceMenu &ChoiceMenu::add(CodeTable table)
{
    for (const IdText &entry : table) {
        if (entry.id == separatorId)
            line();
        else
            add(entry.id, entry.text);
    }
    return *this;
}

ChoiceMenu &ChoiceMenu::add(const MenuList &list)
{
    for (const MenuEntry &entry : list) {
        switch (entry.kind) {
        case MenuEntry::Item: add(entry.id, entry.text); break;
        case MenuEntry::Line: line(); break;
        case MenuEntry::Heading: heading(entry.text); break;
        case MenuEntry::Submenu: submenu(entry.text).add(entry.entries); break;
        }
    }
    return *this;
}

ChoiceMenu &ChoiceMenu::add(qint64 id, const QString &text, const QString &icon, bool enabled)
{
    QAction *action = addAction(literal(text));
    action->setData(id);
    action->setEnabled(enabled);
    if (!icon.isEmpty())
        action->setIcon(look::icon(icon));
    return *this;
}

ChoiceMenu &ChoiceMenu::disabled(const QString &whyNot)
{
    QAction *action = actions().constLast();
    action->setEnabled(false);
    action->setToolTip(whyNot);
    return *this;
}

ChoiceMenu &ChoiceMenu::heading(const QString &text)
{
    addAction(literal(text))->setEnabled(false);
    return *this;
}

ChoiceMenu &ChoiceMenu::line()
{
    addSeparator();
    return *this;
}

ChoiceMenu &ChoiceMenu::submenu(const QString &text, const QString &icon)
{
    auto *menu = new ChoiceMenu(this); // it asks only now whether it scrolls
    menu->setTitle(literal(text));
    if (!icon.isEmpty())
        menu->setIcon(look::icon(icon));
    addMenu(menu);
    return *menu;
}

std::optional<qint64> ChoiceMenu::choose(QWidget *button, Place place)
{
    return choose(button->mapToGlobal(place == Below ? QPoint(0, button->height()) : QPoint(button->width(), 0)));
}

namespace {

// Gives an open menu all keys. The commands of a table behind it would get theirs nevertheless, and add or delete rows
// while one of them waits for the choice.
class KeysForMenu : public QObject {
public:
    KeysForMenu() { qApp->installEventFilter(this); }

private:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() != QEvent::ShortcutOverride)
            return false;
        event->accept();
        return true;
    }
};

} // namespace

std::optional<qint64> ChoiceMenu::choose(const QPoint &screenPoint)
{
    if (isEmpty())
        return {};
    const KeysForMenu keys;
    const QAction *action = exec(screenPoint);
    return action && action->data().isValid() ? std::optional(action->data().toLongLong()) : std::nullopt;
}

void ChoiceMenu::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Space || !search.add(*event)) // a blank chooses
        return QMenu::keyPressEvent(event);
    const QList<QAction *> entries = actions();
    QStringList texts;
    for (const QAction *entry : entries)
        texts += entry->isEnabled() && !entry->isSeparator() ? entry->text().replace("&&", "&") : QString();
    const int current = int(entries.indexOf(activeAction()));
    if (const int found = search.find(texts, current); found != current)
        setActiveAction(entries[found]);
}

std::optional<qint64> TrackPopupMenuFromTable(CodeTable table, QWidget *button)
{
    return ChoiceMenu(table).choose(button);
}
