// The small white pictures that lie on a map: attribution, scale bar, labels and legends. Whoever shows the map places
// them; a null image means that there is nothing to show.
#pragma once

#include "map/tiles/layers.h"

#include <QImage>

struct CaptionSize {
    double scale = 1;      // makes the caption larger on the map
    double pixelRatio = 1; // makes it finer, for a screen at 200 %
};

QImage BuildAttribution(const MapLayers &layers, bool shortForm, const CaptionSize &size = {});
// In bold, for what was measured.
QImage BuildLabel(const QString &text, const CaptionSize &size = {});

// The longest round distance that fits into so many pixels.
struct ScaleBar {
    ScaleBar(double groundMetresPerPixel, int maxLength);
    QString text() const;

    int metres = 0;
    int length = 0; // pixels
    int intervals = 0;
};
QImage BuildScaleBar(double groundMetresPerPixel, const CaptionSize &size = {});

QImage noiseLegend(const CaptionSize &size = {});
// A legend that is kept as a picture file.
QImage LoadLegend(const QString &path, const CaptionSize &size = {});
// That of noise while it is shown, otherwise that of easements.
QImage legendOf(const MapLayers &layers, const CaptionSize &size = {});
