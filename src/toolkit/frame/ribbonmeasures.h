// Heights that the parts of the ribbon share, in device-independent pixels.
#pragma once

namespace ribbon {

constexpr int rowHeight = 24;     // of a small button; three rows make a panel
constexpr int captionHeight = 18; // of a panel's caption
constexpr int topMargin = 4;
constexpr int panelHeight = topMargin + 3 * rowHeight + 2 + captionHeight;

} // namespace ribbon
