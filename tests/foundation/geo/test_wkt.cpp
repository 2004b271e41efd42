#include "foundation/geo/wkt.h"

#include <gtest/gtest.h>

using namespace geo;

TEST(Wkt, WritesNineDigitsAndClosesRings)
{
    EXPECT_EQ(PointToWkt({1604123.4567, -0.5}), "POINT(1604123.46 -0.5)");
    EXPECT_EQ(PointToWkt({100000, 1234567890}), "POINT(100000 1.23456789e+09)");
    const Polygon open{{{1, 2}, {1, 4}, {3, 2}}, {{{1.5, 2.5}}, {}}};
    EXPECT_EQ(PolygonToWkt(open), "POLYGON((1 2,1 4,3 2,1 2),(1.5 2.5),())");
    EXPECT_EQ(FormatMultiPolygonWkt({open, {{{0, 0}, {1, 1}, {0, 0}}, {}}}),
              "MULTIPOLYGON(((1 2,1 4,3 2,1 2),(1.5 2.5),()),((0 0,1 1,0 0)))");
    EXPECT_EQ(FormatMultiPolygonWkt({}), "MULTIPOLYGON()");
    EXPECT_EQ(BoxToWkt({{1, 2}, {3, 4}}), "POLYGON((1 2,1 4,3 4,3 2,1 2))");
}

TEST(Wkt, CommasMayBeMissing)
{
    MultiPolygon polygons, other;
    ASSERT_TRUE(readWkt("MULTIPOLYGON(((0 0,0 9,9 0,0 0),(1 1,1 2,2 1,1 1)),((20 0,20 1,21 0,20 0)))", polygons));
    ASSERT_TRUE(readWkt(" multipolygon (((0 0 0 9 9 0 0 0)(1 1 1 2 2 1 1 1))\n((20 0 20.0 1 2.1e1 0 20 0)) ) ", other));
    EXPECT_EQ(polygons, other);
    ASSERT_EQ(polygons.size(), 2u);
    EXPECT_EQ(polygons[0].inner[0][1], (Point{1, 2}));
    EXPECT_EQ(polygons[1].outer.size(), 4u);
}

TEST(Wkt, OtherTextsChangeNothing)
{
    const Polygon before{{{7, 7}}, {}};
    for (const char *text : {"", "POLYGON", "POLYGON((1 2,3 4)", "POLYGON((1 2,3))", "POLYGON((1 2,3 x))",
                             "POLYGON((1 2,3 4.5.6))", "POLYGON((1 2,3 1e999))", "POLYGON((1 2,3 nan))",
                             "POLYGON((1 2)) 3", "MULTIPOLYGON(((1 2)))", "POINT(1 2)"}) {
        Polygon polygon = before;
        EXPECT_FALSE(readWkt(text, polygon)) << text;
        EXPECT_EQ(polygon, before) << text;
    }
    Point point{7, 7};
    for (const char *text : {"", "POINT()", "POINT(1)", "POINT(1 2 3 4)", "POINT 1 2"})
        EXPECT_FALSE(readWkt(text, point)) << text;
    EXPECT_EQ(point, (Point{7, 7}));
    EXPECT_TRUE(readWkt("POINT(1604123.46 6460988.1)", point));
    EXPECT_EQ(point, (Point{1604123.46, 6460988.1}));
}

TEST(Wkt, BoxesHaveSeveralForms)
{
    const Box expected{{1, 2}, {3, 4}};
    for (const char *text :
         {"POLYGON((1 2,1 4,3 4,3 2,1 2))", "POLYGON((1 2,1 4,3 4,3 2))", "POLYGON((1 2,3 4))", "BOX(1 2,3 4)"}) {
        Box box;
        EXPECT_TRUE(WktToBox(text, box)) << text;
        EXPECT_EQ(box, expected) << text;
    }
    Box box = expected;
    for (const char *text : {"", "POLYGON((1 2,1 4,3 4))", "POLYGON EMPTY", "BOX(1 2)"})
        EXPECT_FALSE(WktToBox(text, box)) << text;
    EXPECT_EQ(box, expected);
}

namespace {

struct Place {
    static constexpr const char *element = "Place";
    static std::span<const Field> fields()
    {
        static constexpr Field table[] = {field<&Place::pos>("Pos"), field<&Place::poly>("Poly"),
                                          field<&Place::parts>("Parts"), field<&Place::box>("Box")};
        return table;
    }
    Point pos;
    Polygon poly;
    MultiPolygon parts;
    Box box;
};

} // namespace

TEST(Wkt, RecordsHoldGeometry)
{
    const Polygon triangle{{{1, 2}, {1, 4}, {3, 2}, {1, 2}}, {}};
    const Place place{{1, 2}, triangle, {triangle, triangle}, {{1, 2}, {3, 4}}};
    XmlDocument document;
    WriteXml(place, document.createRoot("Place"));
    Place read;
    ReadXml(read, document.root());
    EXPECT_TRUE(sameFields(read, place));

    WriteXml(Place(), document.createRoot("Place"));
    EXPECT_STREQ(document.root().raw("Poly"), "");
    EXPECT_STREQ(document.root().raw("Parts"), "");
    EXPECT_STREQ(document.root().raw("Box"), "POLYGON((0 0,0 0,0 0,0 0,0 0))");
    ReadXml(read, document.root());
    EXPECT_TRUE(sameFields(read, Place()));
}
