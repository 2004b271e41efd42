// A menu as data, for models that decide what is offered. A window shows it with ChoiceMenu (toolkit/forms/menu.h).
#pragma once

#include <QString>

#include <vector>

struct MenuEntry {
    enum Kind : quint8 { Item, Line, Heading, Submenu };

    Kind kind = Item;
    QString text;
    qint64 id = 0;                  // of an item
    std::vector<MenuEntry> entries; // of a submenu

    static MenuEntry item(qint64 id, const QString &text) { return {Item, text, id}; }
    static MenuEntry line() { return {Line}; }
    static MenuEntry heading(const QString &text) { return {Heading, text}; }
    static MenuEntry submenu(const QString &text, std::vector<MenuEntry> entries)
    {
        return {Submenu, text, 0, std::move(entries)};
    }
};

using MenuList = std::vector<MenuEntry>;
