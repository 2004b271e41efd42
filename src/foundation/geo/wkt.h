// Geometry as text, the way the program's files and the registers hold it: "POINT(1604123.5 6460988.1)",
// "POLYGON((x y,x y,...),(x y,...))", "MULTIPOLYGON(((x y,...)),((x y,...)))".
#pragma once

#include "foundation/geo/geometry.h"
#include "foundation/record.h"

namespace geo {

// Numbers are written with nine significant digits, open rings are closed.
QByteArray PointToWkt(const Point &point);
QByteArray PolygonToWkt(const Polygon &polygon);
QByteArray FormatMultiPolygonWkt(const MultiPolygon &polygons);
// The box as a polygon of its corners.
QByteArray BoxToWkt(const Box &box);

// Each of these reads its own kind of text; commas between points, rings and polygons may be missing. Any other text
// gives false and leaves the value as it was.
bool readWkt(const char *text, Point &point);
bool readWkt(const char *text, Polygon &polygon);
bool readWkt(const char *text, MultiPolygon &polygons);
// A polygon of two, four or five corners, or "BOX(x y,x y)".
bool WktToBox(const char *text, Box &box);

} // namespace geo

// Geometry in records. A polygon without points is an empty element; one that can't be read becomes empty, an
// unreadable point or box leaves the field as it was.

template <> struct FieldCodec<geo::Point> {
    static void write(const geo::Point &value, XmlNode record, const Field &field);
    static void read(geo::Point &value, XmlNode element, const Field &field);
};

template <> struct FieldCodec<geo::Polygon> {
    static void write(const geo::Polygon &value, XmlNode record, const Field &field);
    static void read(geo::Polygon &value, XmlNode element, const Field &field);
};

template <> struct FieldCodec<geo::MultiPolygon> {
    static void write(const geo::MultiPolygon &value, XmlNode record, const Field &field);
    static void read(geo::MultiPolygon &value, XmlNode element, const Field &field);
};

template <> struct FieldCodec<geo::Box> {
    static void write(const geo::Box &value, XmlNode record, const Field &field);
    static void read(geo::Box &value, XmlNode element, const Field &field);
};
