// What the caches of map tiles and of territory data take on the disk, and a way to make them smaller.
#pragma once

#include "map/tiles/tilecache.h"
#include "toolkit/forms/dialog.h"

class SetupMapDlg : public MyDialog {
    Q_OBJECT
public:
    explicit SetupMapDlg(QWidget *parent = nullptr);

private:
    void addLayers();
    void addTerritories();
    void addTexts();
    void showSizes();
    void deleteTiles(int row);
    void deleteTerritories();

    TileCache tiles;
};
