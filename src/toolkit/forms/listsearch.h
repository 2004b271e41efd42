// Finds an item of a list or menu by what it begins with, while people type that: all letters and blanks up to a pause
// count, capitals and accents don't. Where both occur, the item with the very accents comes first. Typing one letter
// again goes on to the next item that begins with it.
#pragma once

#include <QElapsedTimer>
#include <QStringList>

class QKeyEvent;

class ListSearch {
public:
    // False for a key that types nothing into a search, such as a blank that begins it.
    bool add(const QKeyEvent &key);
    // The item that the text leads to, or the current one. Those that can't be chosen are empty.
    int find(const QStringList &items, int current) const;

private:
    QString typed;
    QElapsedTimer sinceKey;
};
