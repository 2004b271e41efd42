#include "cadastre/territory/packedoutline.h"

#include <cmath>

namespace {

constexpr double unitsPerMetre = 100;

// A number takes as many bytes as it needs: seven bits in each, the lowest first, and a mark in all but the last.
constexpr std::uint8_t goesOn = 0x80;
constexpr int bitsPerByte = 7;

// Coordinates are unsigned so that those of a damaged file wrap around instead of overflowing. A step has its sign in
// the lowest bit, which keeps short ones small in both directions.
struct Packer {
    std::vector<std::uint8_t> bytes;
    std::uint64_t x = 0, y = 0;

    void number(std::uint64_t value)
    {
        for (; value >= goesOn; value >>= bitsPerByte)
            bytes.push_back(std::uint8_t(value | goesOn));
        bytes.push_back(std::uint8_t(value));
    }
    void stepTo(double metres, std::uint64_t &place)
    {
        const std::uint64_t step = std::uint64_t(std::llrint(metres * unitsPerMetre)) - place;
        number(std::int64_t(step) < 0 ? ~(step << 1) : step << 1);
        place += step;
    }
    void ring(const geo::Ring &points)
    {
        number(points.size());
        for (const geo::Point &point : points) {
            stepTo(point.x, x);
            stepTo(point.y, y);
        }
    }
};

struct Unpacker {
    const std::uint8_t *next;
    std::uint64_t x = 0, y = 0;

    std::uint64_t number()
    {
        std::uint64_t value = 0;
        for (int shift = 0;; shift += bitsPerByte) {
            const std::uint8_t byte = *next++;
            value |= std::uint64_t(byte & ~goesOn) << shift;
            if (byte < goesOn)
                return value;
        }
    }
    double stepFrom(std::uint64_t &place)
    {
        const std::uint64_t step = number();
        place += step & 1 ? ~(step >> 1) : step >> 1;
        return double(std::int64_t(place)) / unitsPerMetre;
    }
    geo::Ring ring()
    {
        geo::Ring points(number());
        for (geo::Point &point : points)
            point = {stepFrom(x), stepFrom(y)};
        return points;
    }
};

} // namespace

PackedOutline::PackedOutline(const geo::MultiPolygon &outline)
{
    Packer packer;
    packer.number(outline.size());
    for (const geo::Polygon &polygon : outline) {
        packer.ring(polygon.outer);
        packer.number(polygon.inner.size());
        for (const geo::Ring &hole : polygon.inner)
            packer.ring(hole);
    }
    bytes = packer.bytes; // a copy has no room to spare
}

geo::MultiPolygon PackedOutline::unpacked() const
{
    if (bytes.empty())
        return {};
    Unpacker unpacker{bytes.data()};
    geo::MultiPolygon outline(unpacker.number());
    for (geo::Polygon &polygon : outline) {
        polygon.outer = unpacker.ring();
        polygon.inner.resize(unpacker.number());
        for (geo::Ring &hole : polygon.inner)
            hole = unpacker.ring();
    }
    return outline;
}
