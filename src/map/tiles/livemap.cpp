#include "map/tiles/livemap.h"

#include "map/tiles/captions.h"

#include <QPainter>

LiveMap::LiveMap(QObject *parent)
    : QObject(parent)
    , composer([this] { QMetaObject::invokeMethod(this, &LiveMap::takeFinished, Qt::QueuedConnection); })
{
}

void LiveMap::show(MapCanvas canvas, double pixelRatio)
{
    const CaptionSize size{.pixelRatio = pixelRatio};
    scaleBar = BuildScaleBar(canvas.window().groundMetresPerPixel(), size);
    if (captionsFor != std::pair(canvas.layers, pixelRatio)) {
        captionsFor = {canvas.layers, pixelRatio};
        attribution = BuildAttribution(canvas.layers, false, size);
        legend = legendOf(canvas.layers, size);
    }
    composer.compose(std::move(canvas), pixelRatio);
}

void LiveMap::reload()
{
    composer.reload();
}

void LiveMap::takeFinished()
{
    if (composer.exchange(finished))
        emit changed();
}

void LiveMap::paint(QPainter &painter, int zoom, const QRect &view) const
{
    // In the picture's own pixels, so that it is copied and not scaled; only until the picture of a new zoom is
    // finished does that of the old one stand in for it.
    const double ratio = finished.picture.devicePixelRatio(), factor = std::ldexp(1, zoom - finished.window.Zoom);
    const QPointF corner = (QPointF(finished.window.pixels().topLeft()) * factor - view.topLeft()) * ratio;
    const QRectF place(std::round(corner.x()), std::round(corner.y()), finished.picture.width() * factor,
                       finished.picture.height() * factor);
    const QRectF area(0, 0, std::ceil(view.width() * ratio), std::ceil(view.height() * ratio));
    painter.save();
    painter.scale(1 / ratio, 1 / ratio);
    if (!place.contains(area))
        painter.fillRect(area, QColor(MapCanvas::missingColour));
    if (const QRectF visible = place & area; !visible.isEmpty())
        painter.drawImage(visible, finished.picture,
                          QRectF((visible.topLeft() - place.topLeft()) / factor, visible.size() / factor));
    painter.restore();
}

void LiveMap::paintCaptions(QPainter &painter, const QRect &area) const
{
    const auto paintAbove = [&painter](const QImage &caption, const QPointF &corner, Qt::Alignment side) {
        const QSizeF size = caption.deviceIndependentSize();
        painter.drawImage(corner - QPointF(side == Qt::AlignRight ? size.width() : 0, size.height()), caption);
    };
    const QRectF frame = area;
    paintAbove(scaleBar, frame.bottomLeft(), Qt::AlignLeft);
    paintAbove(attribution, frame.bottomRight(), Qt::AlignRight);
    paintAbove(legend, frame.bottomRight() - QPointF(0, attribution.deviceIndependentSize().height()), Qt::AlignRight);
}
