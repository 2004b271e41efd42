// What all windows with a map have in common: it is dragged with the mouse, zoomed with the wheel, and both by keyboard.
// The window never waits: what changed is only noted, and handed to the threads of its LiveMap before the next frame is
// painted.
#pragma once

#include "map/layers/viewport.h"
#include "map/tiles/livemap.h"

#include <QVariantAnimation>
#include <QWidget>

#include <optional>

class MapWidget : public QWidget {
    Q_OBJECT

public:
    // Zooms no closer than that.
    explicit MapWidget(int closestZoom, QWidget *parent = nullptr);

    const Viewport &viewport() const { return view; }
    const LiveMap &liveMap() const { return map; }
    // What it tells at its upper edge: why something isn't shown.
    virtual QString warning() const { return map.shown().problem; }

protected:
    // Has everything drawn anew.
    void redraw();
    // Stops a zoom that is still gliding, for those who move the view at once.
    void stopGliding() { glide.stop(); }

    // Called before a change is drawn, when the window has its size: the time to move the view.
    virtual void prepare() {}
    virtual MapCanvas draw(const TileWindow &window) = 0;
    // Paints what lies between the map and its captions.
    virtual void paintOver(QPainter &) {}
    // While it is held the map neither moves nor zooms.
    virtual bool isHeld() const { return false; }
    virtual void ZoomAt(int direction, const QPoint &place);
    virtual void clicked(const QPoint &place) = 0;

    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

    Viewport view;
    LiveMap map;

private:
    void composeIfChanged();
    double glideScale() const;

    bool dirty = true;
    std::pair<TileWindow, double> composed; // and the pixel ratio

    struct Drag {
        QPoint start, last;
        bool moved = false; // too far for a click
    };
    std::optional<Drag> drag;
    int wheelRest = 0;       // what the wheel has turned short of a level
    QVariantAnimation glide; // the scale at which the map appears, on its way to 1
    QPoint glideCentre;
};
