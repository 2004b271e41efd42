// The window of the map. It shows g_MapState and the open valuation, and never waits: what changed is only noted, and
// handed to the threads of its LiveMap before the next frame is painted.
#pragma once

#include "map/layers/maptool.h"
#include "map/tiles/livemap.h"
#include "toolkit/frame/documentview.h"
#include "views/map/searchdialog.h"

#include <QVariantAnimation>
#include <QWidget>

class ViewMap2 : public QWidget, public DocumentView {
    Q_OBJECT
public:
    static constexpr const char *kind = "Map";
    explicit ViewMap2(Commands &program, QWidget *parent = nullptr);

    // Draws everything anew, and goes where the state asks for.
    void refresh() override;
    // After tiles were deleted from the cache.
    void reloadTiles() { map.reload(); }

    const Viewport &viewport() const { return view; }
    const MapTool &tool() const { return mouseTool; }
    const LiveMap &liveMap() const { return map; }
    // What it tells at its upper edge.
    QString warning() const { return territoryWarning.isEmpty() ? map.shown().problem : territoryWarning; }

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    // ---- commands
    void addViewCommands();
    void addToolCommands();
    void addStatusCommands();
    void OnUpdateKnMaps();
    void OnSearch(MapSearchDlg::Mode mode);
    void fillCutoutMenu(QMenu &menu);
    void OnPristupVyrez(quint64 route);
    void watchAreas();
    std::optional<int> floodPercent() const;

    void setTool(MapTool::Kind tool);
    void ZoomAt(int direction, const QPoint &place);
    void serveCenterRequest();
    void composeIfChanged();
    double glideScale() const;

    Commands &program;
    Viewport view;
    LiveMap map;
    bool dirty = true;
    std::pair<TileWindow, double> composed; // and the pixel ratio
    QString territoryWarning;

    MapTool mouseTool;
    quint64 cutoutRoute = 0;

    struct Drag {
        QPoint start, last;
        bool moved = false; // too far for a click
    };
    std::optional<Drag> drag;
    int wheelRest = 0;       // what the wheel has turned short of a level
    QVariantAnimation glide; // the scale at which the map appears, on its way to 1
    QPoint glideCentre;
};
