// The window of the map. It shows g_MapState and the open valuation.
#pragma once

#include "map/layers/maptool.h"
#include "toolkit/frame/documentview.h"
#include "views/map/mapwidget.h"
#include "views/map/searchdialog.h"

class ViewMap2 : public MapWidget, public DocumentView {
    Q_OBJECT
public:
    static constexpr const char *kind = "Map";
    explicit ViewMap2(Commands &program, QWidget *parent = nullptr);

    // Draws everything anew, and goes where the state asks for.
    void refresh() override;
    const MapTool &tool() const { return mouseTool; }
    QString warning() const override;

protected:
    void prepare() override;
    MapCanvas draw(const TileWindow &window) override;
    void paintOver(QPainter &painter) override;
    bool isHeld() const override { return mouseTool.isActive(); }
    void ZoomAt(int direction, const QPoint &place) override;
    void clicked(const QPoint &place) override;

    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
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
    void serveCenterRequest();

    Commands &program;
    QString territoryWarning;
    MapTool mouseTool;
    quint64 cutoutRoute = 0;
};
