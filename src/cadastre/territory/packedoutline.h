// An outline that is seldom looked at, to the centimetre and in a third of the memory that its points would take.
#pragma once

#include "foundation/geo/geometry.h"

#include <cstdint>

class PackedOutline {
public:
    PackedOutline() = default;
    explicit PackedOutline(const geo::MultiPolygon &outline);

    // A point that two outlines had in common is still the same in both.
    geo::MultiPolygon unpacked() const;

private:
    // The number of polygons; for each its outer ring, the number of its holes and those. A ring is the number of its
    // points and the steps from each to the next.
    std::vector<std::uint8_t> bytes;
};
