#include "foundation/geo/projections.h"

#include <gtest/gtest.h>

using namespace geo;

namespace {

void expectNear(const Point &a, const Point &b, double tolerance)
{
    EXPECT_NEAR(a.x, b.x, tolerance);
    EXPECT_NEAR(a.y, b.y, tolerance);
}

} // namespace

// The two largest towns, and the far west and east of the country.
TEST(Projections, AgreeWithKnownPlaces)
{
    const struct {
        Point wgs84, mercator, krovak;
    } places[] = {
        {{14.4213, 50.0875}, {1605371.7726, 6461443.1120}, {-742805.8824, -1043009.4825}},
        {{16.6078, 49.1951}, {1848771.8392, 6308030.8538}, {-598176.3556, -1160752.5203}},
        {{12.35, 50.1}, {1374795.7113, 6463612.1243}, {-889116.0636, -1019397.2962}},
        {{18.8, 49.6}, {2092806.4269, 6377288.9177}, {-435565.6767, -1130736.6071}},
    };
    for (const auto &place : places) {
        Point point;
        EXPECT_TRUE(g_MercatorToWgs84.forward(place.mercator, point));
        expectNear(point, place.wgs84, 1e-8);
        EXPECT_TRUE(g_MercatorToWgs84.inverse(place.wgs84, point));
        expectNear(point, place.mercator, 0.001);
        EXPECT_TRUE(g_MercatorToKrovak.forward(place.mercator, point));
        expectNear(point, place.krovak, 0.005);
        EXPECT_TRUE(g_MercatorToKrovak.inverse(place.krovak, point));
        expectNear(point, place.mercator, 0.005);
        EXPECT_TRUE(g_KrovakToWgs84.forward(place.krovak, point));
        expectNear(point, place.wgs84, 1e-7);
    }
}

TEST(Projections, ShapesKeepTheirRings)
{
    const MultiPolygon shape{{{{1600000, 6400000}, {1600000, 6400100}, {1600100, 6400000}, {1600000, 6400000}},
                              {{{1600010, 6400010}, {1600010, 6400020}, {1600020, 6400010}, {1600010, 6400010}}}},
                             {}};
    MultiPolygon there, back;
    EXPECT_TRUE(g_MercatorToKrovak.forward(shape, there));
    EXPECT_TRUE(g_MercatorToKrovak.inverse(there, back));
    ASSERT_EQ(back.size(), 2u);
    ASSERT_EQ(back[0].inner.size(), 1u);
    expectNear(back[0].inner[0][2], shape[0].inner[0][2], 0.005);
    EXPECT_LT(there[0].outer[0].x, 0);
}

// Squares near Prague, each with a hole of a quarter of its area, in whatever direction the rings run.
TEST(Projections, AreasAreThoseOnTheGround)
{
    const auto square = [](double size) {
        const double west = -743000, south = -1043000;
        return Ring{
            {west, south}, {west, south + size}, {west + size, south + size}, {west + size, south}, {west, south}};
    };
    for (const double size : {8.0, 20.0, 100.0, 1000.0}) {
        MultiPolygon shape{{square(size), {square(size / 2)}}};
        EXPECT_TRUE(g_MercatorToKrovak.inverse(shape, shape));
        const double expected = size * size * 3 / 4;
        // The national plane itself is off by some hundredths of a per cent.
        EXPECT_NEAR(groundArea(shape), expected, 0.05 + expected * 0.0003);
    }
    EXPECT_EQ(groundArea({{}, {}}), 0);
}
