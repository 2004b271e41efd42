// Finds an item of a list or menu by what it begins with, while people type that: all letters up to a pause count,
// capitals, accents and blanks don't. Where several fit, the item that begins exactly as typed comes first. Typing one
// letter again goes on to the next item that begins with it.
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
