#include "foundation/geo/wkt.h"

#include <QVarLengthArray>

#include <charconv>
#include <cmath>
#include <cstring>

namespace geo {

// ---- writing

static void append(QByteArray &text, const Point &point)
{
    char number[32];
    const auto digits = [&](double value) {
        const auto end = std::to_chars(number, std::end(number), value, std::chars_format::general, 9).ptr;
        text.append(number, end - number);
    };
    digits(point.x);
    text += ' ';
    digits(point.y);
}

static void append(QByteArray &text, const Ring &ring)
{
    text += '(';
    for (std::size_t i = 0; i < ring.size(); ++i) {
        if (i > 0)
            text += ',';
        append(text, ring[i]);
    }
    if (ring.size() > 1 && !samePlace(ring.front(), ring.back())) {
        text += ',';
        append(text, ring.front());
    }
    text += ')';
}

static void append(QByteArray &text, const Polygon &polygon)
{
    text += '(';
    append(text, polygon.outer);
    for (const Ring &hole : polygon.inner) {
        text += ',';
        append(text, hole);
    }
    text += ')';
}

QByteArray PointToWkt(const Point &point)
{
    QByteArray text = "POINT(";
    append(text, point);
    return text + ')';
}

QByteArray PolygonToWkt(const Polygon &polygon)
{
    QByteArray text = "POLYGON";
    append(text, polygon);
    return text;
}

QByteArray FormatMultiPolygonWkt(const MultiPolygon &polygons)
{
    QByteArray text = "MULTIPOLYGON(";
    for (const Polygon &polygon : polygons) {
        if (&polygon != &polygons.front())
            text += ',';
        append(text, polygon);
    }
    return text + ')';
}

QByteArray BoxToWkt(const Box &box)
{
    const auto &[min, max] = box;
    return PolygonToWkt({{min, {min.x, max.y}, max, {max.x, min.y}, min}, {}});
}

// ---- reading

namespace {

class Reader {
public:
    explicit Reader(const char *text)
        : at(text)
        , end(text + std::strlen(text))
    {
    }

    bool keyword(const char *word)
    {
        skipBlanks();
        const std::size_t length = std::strlen(word);
        if (std::size_t(end - at) < length || qstrnicmp(at, word, length) != 0)
            return false;
        at += length;
        return true;
    }
    bool atEnd()
    {
        skipBlanks();
        return at == end;
    }

    // "( ... )" with any number of items, separated by commas or not
    template <class ReadItem> bool list(ReadItem readItem)
    {
        if (!take('('))
            return false;
        while (!take(')')) {
            if (!readItem())
                return false;
            take(',');
        }
        return true;
    }
    bool point(Point &point) { return number(point.x) && number(point.y); }
    bool ring(Ring &ring)
    {
        QVarLengthArray<Point, 256> points; // so that each ring takes its memory only once
        Point next;
        const bool complete = list([&] {
            if (!point(next))
                return false;
            points.append(next);
            return true;
        });
        ring.assign(points.begin(), points.end());
        return complete;
    }
    bool polygon(Polygon &polygon)
    {
        bool first = true;
        return list([&] { return ring(std::exchange(first, false) ? polygon.outer : polygon.inner.emplace_back()); });
    }

private:
    static bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }
    void skipBlanks()
    {
        while (at != end && isBlank(*at))
            ++at;
    }
    bool take(char c)
    {
        skipBlanks();
        if (at == end || *at != c)
            return false;
        ++at;
        return true;
    }
    bool number(double &value)
    {
        skipBlanks();
        const auto result = std::from_chars(at, end, value);
        at = result.ptr;
        return result.ec == std::errc() && std::isfinite(value)
               && (at == end || isBlank(*at) || *at == ',' || *at == ')');
    }

    const char *at;
    const char *end;
};

// Reads a whole text: the keyword, then "EMPTY" or what the function reads.
template <class Geometry, class Read>
bool readText(const char *text, const char *keyword, Geometry &geometry, Read read)
{
    Reader reader(text);
    Geometry found;
    if (!reader.keyword(keyword) || !(reader.keyword("EMPTY") || read(reader, found)) || !reader.atEnd())
        return false;
    geometry = std::move(found);
    return true;
}

} // namespace

bool readWkt(const char *text, Point &point)
{
    return readText(text, "POINT", point, [](Reader &reader, Point &found) {
        int count = 0;
        return reader.list([&] { return ++count == 1 && reader.point(found); }) && count == 1;
    });
}

bool readWkt(const char *text, Polygon &polygon)
{
    return readText(text, "POLYGON", polygon, [](Reader &reader, Polygon &found) { return reader.polygon(found); });
}

bool readWkt(const char *text, MultiPolygon &polygons)
{
    return readText(text, "MULTIPOLYGON", polygons, [](Reader &reader, MultiPolygon &found) {
        return reader.list([&] { return reader.polygon(found.emplace_back()); });
    });
}

bool WktToBox(const char *text, Box &box)
{
    Polygon polygon;
    Ring corners;
    if (readWkt(text, polygon))
        corners = polygon.outer;
    else if (!readText(text, "BOX", corners, [](Reader &reader, Ring &found) { return reader.ring(found); }))
        return false;
    if (corners.size() != 2 && corners.size() != 4 && corners.size() != 5)
        return false;
    box = {corners.front(), corners[corners.size() == 2 ? 1 : 2]};
    return true;
}

} // namespace geo

// ---- in records

using namespace geo;

void FieldCodec<Point>::write(const Point &value, XmlNode record, const Field &field)
{
    record.add(field.name, PointToWkt(value).constData());
}
void FieldCodec<Point>::read(Point &value, XmlNode element, const Field &)
{
    readWkt(element.raw(), value);
}

void FieldCodec<Polygon>::write(const Polygon &value, XmlNode record, const Field &field)
{
    record.add(field.name, isEmpty(value) ? "" : PolygonToWkt(value).constData());
}
void FieldCodec<Polygon>::read(Polygon &value, XmlNode element, const Field &)
{
    value = {};
    readWkt(element.raw(), value);
}

void FieldCodec<MultiPolygon>::write(const MultiPolygon &value, XmlNode record, const Field &field)
{
    record.add(field.name, isEmpty(value) ? "" : FormatMultiPolygonWkt(value).constData());
}
void FieldCodec<MultiPolygon>::read(MultiPolygon &value, XmlNode element, const Field &)
{
    value = {};
    readWkt(element.raw(), value);
}

void FieldCodec<Box>::write(const Box &value, XmlNode record, const Field &field)
{
    record.add(field.name, BoxToWkt(value).constData());
}
void FieldCodec<Box>::read(Box &value, XmlNode element, const Field &)
{
    WktToBox(element.raw(), value);
}
