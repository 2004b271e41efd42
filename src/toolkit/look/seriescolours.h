// The colours of a chart's parts.
#pragma once

#include <QColor>

#include <array>

namespace look {

// Neighbours differ in lightness too. After the last they begin anew.
inline QColor seriesColour(std::size_t index)
{
    constexpr std::array<QRgb, 11> colours = {0xff2563eb, 0xfff59e0b, 0xff15803d, 0xfff87171, 0xff6d28d9, 0xff5eead4,
                                              0xff92400e, 0xffa3e635, 0xffbe185d, 0xff93c5fd, 0xff4b5563};
    return colours[index % colours.size()];
}

} // namespace look
