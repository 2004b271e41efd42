#include "map/tiles/noise.h"

// 0 for silence, otherwise the band's place in the table, counted from 1.
static uchar loudness(QRgb colour)
{
    // The server has two shades for the band from 70 dB.
    constexpr QRgb darkViolet = 0xFF62146E, violet = 0xFF6214E5;
    const auto band = std::ranges::find(noiseBands, colour == darkViolet ? violet : colour, &NoiseBand::colour);
    return band == std::end(noiseBands) ? 0 : uchar(band - noiseBands + 1);
}

QImage MergeNoiseParts(std::span<const QImage> parts)
{
    QImage merged(parts.front().size(), QImage::Format_Indexed8);
    QList<QRgb> colours = {qRgba(0, 0, 0, 0)};
    for (const NoiseBand &band : noiseBands)
        colours += band.colour;
    merged.setColorTable(colours);
    merged.fill(0);

    const int width = merged.width();
    for (const QImage &part : parts) {
        const QImage source = part.convertToFormat(QImage::Format_ARGB32);
        for (int y = 0; y < merged.height(); ++y) {
            const auto *from = reinterpret_cast<const QRgb *>(source.scanLine(y));
            uchar *to = merged.scanLine(y);
            for (int x = 0; x < width; ++x)
                to[x] = std::max(to[x], loudness(from[x]));
        }
    }
    return merged;
}
