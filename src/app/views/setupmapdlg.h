// What the caches of map tiles and of territory data take on the disk, and a way to make them smaller.
#pragma once

#include "toolkit/forms/dialog.h"

// The map's tiles on the disk, by the number of their layer.
struct TileCache {
    std::function<quint64(int layer)> size;
    std::function<void(int layer, int days)> deleteOlder; // 0 days: all
};

class SetupMapDlg : public MyDialog {
    Q_OBJECT
public:
    // Without a map the rows of its layers are empty and disabled.
    explicit SetupMapDlg(TileCache tiles, QWidget *parent = nullptr);

private:
    void addLayers();
    void addTerritories();
    void addTexts();
    void showSizes();
    void deleteTiles(int row);
    void deleteTerritories();

    TileCache tiles;
};
