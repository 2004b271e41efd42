// The categories that are in use, each with how many comparables and data cards have it.
#pragma once

#include <QtGlobal>

#include <vector>

struct KategorieListItem {
    quint32 kategorie = 0;
    quint32 podkategorie = 0;
    int comparables = 0; // those that are switched off included
    int offers = 0;
    int sales = 0;
    int dataCards = 0;
    bool isInCards = false; // also where a card isn't counted
    bool present = false;   // set whenever it is counted
};

struct KategorieList {
    std::vector<KategorieListItem> items;
    bool changed = false; // a category was added

    // Both add to the counts of a category, which is appended when it is new. Category 0 counts only by force. No cards
    // (0) stand for a place in them that doesn't count.
    void AddCardCount(quint32 kategorie, quint32 podkategorie, int cards, bool force = false);
    void AddComparable(quint32 kategorie, quint32 podkategorie, int comparables, int offers, int sales,
                       bool force = false);
};
