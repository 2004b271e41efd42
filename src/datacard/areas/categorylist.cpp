#include "datacard/areas/categorylist.h"

#include <algorithm>

static KategorieListItem &countedItem(KategorieList &list, quint32 kategorie, quint32 podkategorie)
{
    auto item = std::ranges::find_if(list.items, [&](const KategorieListItem &listed) {
        return listed.kategorie == kategorie && listed.podkategorie == podkategorie;
    });
    if (item == list.items.end()) {
        item = list.items.insert(item, {kategorie, podkategorie});
        list.changed = true;
    }
    item->present = true;
    return *item;
}

void KategorieList::AddCardCount(quint32 kategorie, quint32 podkategorie, int cards, bool force)
{
    if (!kategorie && !force)
        return;
    KategorieListItem &item = countedItem(*this, kategorie, podkategorie);
    item.dataCards += cards;
    item.isInCards = true;
}

void KategorieList::AddComparable(quint32 kategorie, quint32 podkategorie, int comparables, int offers, int sales,
                                  bool force)
{
    if (!kategorie && !force)
        return;
    KategorieListItem &item = countedItem(*this, kategorie, podkategorie);
    item.comparables += comparables;
    item.offers += offers;
    item.sales += sales;
}
