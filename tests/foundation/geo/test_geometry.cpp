#include "foundation/geo/polygons.h"

#include <gtest/gtest.h>

using namespace geo;

namespace {

Ring square(double x, double y, double size)
{
    return {{x, y}, {x, y + size}, {x + size, y + size}, {x + size, y}, {x, y}};
}

} // namespace

TEST(Geometry, BoxesGrowByMetresOnTheGround)
{
    Box box{{1000000, 6000000}, {1000100, 6000100}};
    EXPECT_FALSE(ExpandBox(box, 10));
    EXPECT_TRUE(samePlace(box.min, {999984.443, 5999984.443}));
    EXPECT_TRUE(samePlace(box.max, {1000115.557, 6000115.557}));
    Box none;
    EXPECT_TRUE(ExpandBox(none, 10));
    EXPECT_TRUE(FitBoxToAspect(none, 100, 50));
    EXPECT_TRUE(none.isEmpty());
}

TEST(Geometry, BoxesTakeTheShapeOfAPicture)
{
    Box box{{1000, 2000}, {1200, 2100}};
    FitBoxToAspect(box, 100, 100);
    EXPECT_EQ(box, (Box{{1000, 1950}, {1200, 2150}}));
    FitBoxToAspect(box, 300, 200);
    EXPECT_EQ(box, (Box{{950, 1950}, {1250, 2150}}));
}

TEST(Geometry, EnvelopesSkipEmptyPolygons)
{
    EXPECT_EQ(envelope(MultiPolygon{{}, {square(5, 6, 2), {}}, {}, {square(10, 1, 1), {}}}), (Box{{5, 1}, {11, 8}}));
    EXPECT_TRUE(envelope(MultiPolygon{{}, {}}).isEmpty());
}

TEST(Geometry, PointsLieInsideOnTheEdgeOrOutside)
{
    const Polygon yard{square(0, 0, 10), {square(4, 4, 2)}};
    struct {
        Point point;
        bool within, covered;
    } cases[] = {
        {{1, 1}, true, true},    {{1, 4}, true, true},    {{1, 6}, true, true},  // level with corners of the hole
        {{5, 5}, false, false},  {{4, 5}, false, true},   {{6, 6}, false, true}, // in the hole and on its edge
        {{0, 5}, false, true},   {{10, 10}, false, true}, {{5, 10}, false, true},   {{5, 0}, false, true},
        {{11, 5}, false, false}, {{-1, 0}, false, false}, {{-1, 10}, false, false}, {{5, 10.001}, false, false},
    };
    for (const auto &c : cases) {
        EXPECT_EQ(within(c.point, yard), c.within) << c.point.x << ", " << c.point.y;
        EXPECT_EQ(coveredBy(c.point, yard), c.covered) << c.point.x << ", " << c.point.y;
    }
    EXPECT_FALSE(coveredBy({0, 0}, Polygon()));
}

TEST(Geometry, TheNearestPartOfAPolygonMayBeNoCorner)
{
    const Box box{{0, 0}, {10, 10}};
    const struct {
        Polygon polygon;
        double distance;
    } cases[] = {
        {{square(13, 14, 5), {}}, 5},                                     // corner to corner
        {{{{-50, -7}, {70, -7}, {70, -9}, {-50, -9}, {-50, -7}}, {}}, 7}, // a road beside it
        {{{{20, 0}, {0, 20}, {40, 40}, {20, 0}}, {}}, 0},                 // its side touches the box's corner
        {{square(-50, -50, 200), {}}, 0},                                 // it lies around the box,
        {{square(-50, -50, 200), {square(-4, -6, 30)}}, 4},               // with a hole for it
    };
    for (const auto &[polygon, expected] : cases) {
        const Point nearest = nearestPoint(polygon, box);
        EXPECT_NEAR(distance(nearest, box), expected, 1e-6);
        EXPECT_TRUE(coveredBy({std::round(nearest.x), std::round(nearest.y)}, polygon))
            << nearest.x << ' ' << nearest.y;
    }
}

TEST(Geometry, NeighboursShareACorner)
{
    const auto share = [](const Polygon &a, const Polygon &b) {
        return PolygonsShareVertex(envelope(a), a, envelope(b), b);
    };
    const Polygon field{square(1600000.1, 6400000.2, 10), {square(1600002, 6400002, 3)}};
    EXPECT_TRUE(share(field, {square(1600000.1 + 10, 6400000.2 + 10, 5), {}}));
    EXPECT_TRUE(share(field, {square(1600002, 6400002, 1), {}}));   // a plot within the hole
    EXPECT_FALSE(share(field, {square(1600006, 6400006, 10), {}})); // only the edges cross
    EXPECT_FALSE(share(field, {}));
}
