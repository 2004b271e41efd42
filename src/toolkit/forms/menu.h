// A menu that returns the choice: from a code table, or built item by item with icons, headings and submenus.
//
//     ChoiceMenu menu;
//     menu.heading("Banky").add(1000, "Česká spořitelna, a.s.", "bank");
//     menu.submenu("Ostatní").add(Banky);
//     if (const auto id = menu.choose(button)) ...
#pragma once

#include "foundation/codetable.h"
#include "foundation/menulist.h"
#include "toolkit/forms/listsearch.h"

#include <QMenu>

#include <optional>

class ChoiceMenu : public QMenu {
    Q_OBJECT
public:
    explicit ChoiceMenu(QMenu *parent = nullptr)
        : QMenu(parent)
    {
        setToolTipsVisible(true);
    }
    // Entries with the separator's id become lines.
    explicit ChoiceMenu(CodeTable table)
        : ChoiceMenu()
    {
        add(table);
    }

    ChoiceMenu &add(CodeTable table);
    ChoiceMenu &add(const MenuList &list);
    ChoiceMenu &add(qint64 id, const QString &text, const QString &icon = {}, bool enabled = true);
    // Disables the entry that was added last, and tells why.
    ChoiceMenu &disabled(const QString &whyNot);
    // A greyed text that can't be chosen.
    ChoiceMenu &heading(const QString &text);
    ChoiceMenu &line();
    ChoiceMenu &submenu(const QString &text, const QString &icon = {});

    enum Place { Below, Beside };
    // Opens the menu at the button; nothing when it was closed without a choice.
    std::optional<qint64> choose(QWidget *button, Place place = Beside);
    std::optional<qint64> choose(const QPoint &screenPoint);

protected:
    // What is typed leads to an entry, as in a list.
    void keyPressEvent(QKeyEvent *event) override;

private:
    ListSearch search;
};

// Opens the table as a menu beside the button.
std::optional<qint64> TrackPopupMenuFromTable(CodeTable table, QWidget *button);
