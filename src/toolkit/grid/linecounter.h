// Counts the lines of wrapped texts from the widths of their letters. That is many times faster than laying them out,
// and a grid needs it for all of its rows whenever its width changes.
#pragma once

#include <QFontMetricsF>

#include <array>
#include <optional>

class LineCounter {
public:
    explicit LineCounter(const QFont &font);

    // Nothing where only a true layout can tell: a line ends too near the edge, or the text has unusual letters.
    std::optional<int> count(const QString &text, int width);

    // The width of what may not be broken and is longest.
    double longestPiece(const QString &text);
    // The width that surely holds each paragraph in one line.
    double longestParagraph(const QString &text);

private:
    std::optional<int> countParagraph(QStringView text, int width);
    double widthOf(QStringView text);
    double widthOfAny(QStringView text);

    const QFontMetricsF metrics;
    std::array<float, 0x180> letters{}; // the Latin ones; 0 until one is needed
};
