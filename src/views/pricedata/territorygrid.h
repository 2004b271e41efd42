// Districts, municipalities and territories to tick, with what the cache holds of each.
#pragma once

#include "pricedata/territorytree.h"
#include "toolkit/grid/grid.h"

class ObecTreeCtrl : public Grid {
    Q_OBJECT

public:
    explicit ObecTreeCtrl(TerritoryTree &tree, QWidget *parent = nullptr);

    // Whoever has filled the tree anew calls this at once.
    void showTree();
    // Goes to the first of its ticked territories.
    void showMunicipality(quint32 code);

signals:
    // By the user; the tree has taken it over.
    void ticked();

private:
    void addRows(const std::vector<TerritoryRow> &territories);
    void takeTick(int index);
    void showTicks();

    TerritoryTree &tree;
    std::vector<const TerritoryRow *> sources; // one for each row
};
