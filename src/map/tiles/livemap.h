// The map of a window, which never waits. Downloading, decoding, composing and painting the shapes happen on other
// threads; the window only copies the last finished picture to where the user has moved or zoomed it.
//
//     connect(&map, &LiveMap::changed, this, qOverload<>(&QWidget::update));
//
//     // whenever the layers, the data or TileWindow::around(zoom, view) have changed:
//     MapCanvas canvas;
//     canvas.layers = ...;
//     canvas.setWindow(TileWindow::around(zoom, view));
//     canvas.DrawPolygon(...);
//     map.show(std::move(canvas), devicePixelRatioF());
//
//     // in paintEvent:
//     map.paint(painter, zoom, view);
//     map.paintCaptions(painter, rect());
#pragma once

#include "map/tiles/mapcomposer.h"

#include <QObject>

class QPainter;

class LiveMap : public QObject {
    Q_OBJECT
public:
    explicit LiveMap(QObject *parent = nullptr);

    // Returns at once. Of canvases that come faster than they can be composed only the last one is.
    void show(MapCanvas canvas, double pixelRatio = 1);
    // After tiles were deleted from the cache: forgets them and fetches them again.
    void reload();

    // Paints the view, given in world pixels of that zoom, with its first pixel at the painter's origin.
    void paint(QPainter &painter, int zoom, const QRect &view) const;
    // The scale bar, the attribution and the legend in the lower corners of the area.
    void paintCaptions(QPainter &painter, const QRect &area) const;

    // What paint() shows, and how complete it is.
    const ComposedMap &shown() const { return finished; }

signals:
    // There is a new picture: of another canvas, or with tiles that have arrived.
    void changed();

private:
    void takeFinished();

    ComposedMap finished;
    QImage scaleBar, attribution, legend;
    std::optional<std::pair<MapLayers, double>> captionsFor; // layers and pixel ratio
    MapComposer composer;                                    // last, so that its thread ends first
};
