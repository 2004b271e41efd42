#include "map/tiles/captions.h"

#include "foundation/folders.h"
#include "foundation/picture.h"
#include "map/tiles/noise.h"

#include <QFontMetrics>
#include <QPainter>

namespace {

constexpr int smallText = 12, largeText = 16; // pixels

QFont captionFont(double pixels, bool bold = false)
{
    QFont font;
    font.setPixelSize(std::max(int(pixels), 1));
    font.setBold(bold);
    // Coloured fringes suit one kind of screen only, and no paper.
    font.setStyleStrategy(QFont::NoSubpixelAntialias);
    return font;
}

QImage whiteSheet(const QSize &size, double pixelRatio)
{
    QImage sheet(size * pixelRatio, QImage::Format_RGB32);
    sheet.setDevicePixelRatio(pixelRatio);
    sheet.fill(Qt::white);
    return sheet;
}

QImage textPicture(const QString &text, const QFont &font, double margin, double pixelRatio)
{
    if (text.isEmpty())
        return {};
    const QSize size = QFontMetrics(font).size(Qt::TextSingleLine, text) + QSize(int(2 * margin), int(margin / 2));
    QImage picture = whiteSheet(size, pixelRatio);
    QPainter painter(&picture);
    painter.setFont(font);
    painter.drawText(QRect(QPoint(), size), Qt::AlignCenter, text);
    return picture;
}

QString bandText(const NoiseBand &band)
{
    const NoiseBand *next = &band + 1;
    return next == std::end(noiseBands) ? QString("%1 dB a více").arg(band.decibels)
                                        : QString("%1 – %2 dB").arg(band.decibels).arg(next->decibels);
}

} // namespace

QImage BuildAttribution(const MapLayers &layers, bool shortForm, const CaptionSize &size)
{
    return textPicture(layers.attribution(shortForm), captionFont(smallText * size.scale), 4 * size.scale,
                       size.pixelRatio);
}

QImage BuildLabel(const QString &text, const CaptionSize &size)
{
    return textPicture(text, captionFont(largeText * size.scale, true), 8 * size.scale, size.pixelRatio);
}

ScaleBar::ScaleBar(double groundMetresPerPixel, int maxLength)
{
    const int most = int(groundMetresPerPixel * maxLength);
    if (most < 1)
        return;
    int step = 1;
    while (most / step > 10)
        step *= 10;
    intervals = most / step;
    metres = intervals * step;
    length = int(metres / groundMetresPerPixel);
}

QString ScaleBar::text() const
{
    return metres >= 1000 ? QString("%1 km").arg(metres / 1000) : QString("%1 m").arg(metres);
}

QImage BuildScaleBar(double groundMetresPerPixel, const CaptionSize &size)
{
    const auto scaled = [&size](int pixels) { return int(pixels * size.scale); };
    const int margin = scaled(5), height = scaled(28), tick = scaled(8), line = std::max(scaled(2), 1);
    const ScaleBar bar(groundMetresPerPixel, scaled(200));
    if (bar.metres == 0)
        return {};
    const QFont font = captionFont(smallText * size.scale);
    const int overhang = std::max(scaled(20), QFontMetrics(font).horizontalAdvance(bar.text()) / 2 + scaled(3));

    QImage picture = whiteSheet({margin + bar.length + overhang, height}, size.pixelRatio);
    QPainter painter(&picture);
    painter.translate(margin, margin);
    painter.fillRect(-line / 2, -line / 2, bar.length + line, line, Qt::black);
    for (int i = 0; i <= bar.intervals; ++i)
        painter.fillRect(i * bar.length / bar.intervals - line / 2, 0, line, tick, Qt::black);
    painter.setFont(font);
    constexpr int centredBelow = Qt::AlignHCenter | Qt::AlignTop | Qt::TextDontClip;
    painter.drawText(QRectF(0, tick, 0, 0), centredBelow, "0");
    painter.drawText(QRectF(bar.length, tick, 0, 0), centredBelow, bar.text());
    return picture;
}

QImage noiseLegend(const CaptionSize &size)
{
    constexpr int margin = 8, rowHeight = 18, textLeft = 32;
    constexpr QRect swatch(0, 3, 24, 12);
    const QString title = "Hluk 2022 (Ldvn)";
    const QFont bold = captionFont(smallText, true), plain = captionFont(smallText);
    int width = QFontMetrics(bold).horizontalAdvance(title);
    for (const NoiseBand &band : noiseBands)
        width = std::max(width, textLeft + QFontMetrics(plain).horizontalAdvance(bandText(band)));
    const int height = rowHeight * int(1 + std::size(noiseBands));

    QImage picture = whiteSheet(QSize(width + 2 * margin, height + margin) * size.scale, size.pixelRatio);
    QPainter painter(&picture);
    painter.scale(size.scale, size.scale);
    painter.translate(margin, margin / 2);
    constexpr int inRow = Qt::AlignVCenter | Qt::TextDontClip;
    painter.setFont(bold);
    painter.drawText(QRect(0, 0, width, rowHeight), inRow, title);
    painter.setFont(plain);
    for (const NoiseBand &band : noiseBands) {
        painter.translate(0, rowHeight);
        painter.fillRect(swatch, Qt::gray);
        painter.fillRect(swatch.adjusted(1, 1, -1, -1), QColor(band.colour));
        painter.drawText(QRect(textLeft, 0, width, rowHeight), inRow, bandText(band));
    }
    return picture;
}

QImage LoadLegend(const QString &path, const CaptionSize &size)
{
    const QImage file = loadPicture(path);
    if (file.isNull())
        return {};
    // Letters stay sharp when pixels are simply repeated, but only if all are repeated equally often.
    const double factor = size.scale * size.pixelRatio;
    QImage legend = file.scaled(file.size() * factor, Qt::IgnoreAspectRatio,
                                factor == int(factor) ? Qt::FastTransformation : Qt::SmoothTransformation);
    legend.setDevicePixelRatio(size.pixelRatio);
    return legend;
}

QImage legendOf(const MapLayers &layers, const CaptionSize &size)
{
    if (layers.NoiseLayer)
        return noiseLegend(size);
    return layers.VbLayer ? LoadLegend(programData("Grafika/Legenda_vecna_bremena.png"), size) : QImage();
}
