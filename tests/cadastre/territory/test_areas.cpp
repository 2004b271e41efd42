#include "cadastre/territory/ruianareas.h"
#include "foundation/files.h"
#include "support/ruian_world.h"

#include <QTemporaryDir>

#include <cmath>
#include <gmock/gmock.h>

// A ring as the index holds it.
static QByteArray ring(const char *tag, const geo::Ring &points)
{
    const QByteArray bytes(reinterpret_cast<const char *>(points.data()), qsizetype(points.size() * 16));
    return QByteArray("<%_SZ>").replace('%', tag) + QByteArray::number(points.size())
           + QByteArray("</%_SZ><%>").replace('%', tag) + bytes.toBase64() + QByteArray("</%>").replace('%', tag);
}

static geo::Ring square(double x, double y, double side)
{
    return {{x, y}, {x, y + side}, {x + side, y + side}, {x + side, y}, {x, y}};
}

TEST(RuianAreas, TheAreaOfAPoint)
{
    const geo::Ring whole = square(1'500'000, 6'300'000, 30'000), hole = square(1'510'000, 6'310'000, 10'000);
    const QByteArray neighbours = "<Border><KOD>5</KOD><KOD>0</KOD><KOD>7</KOD></Border>";
    const QByteArray xml = "<x><KU ArrayCount='6'>"
                           "<KU><KOD>1</KOD><MPSZ>2</MPSZ>"
                           + ring("P1_O", whole) + ring("P1_I", hole) + ring("P2_O", square(1'600'000, 6'300'000, 10))
                           + neighbours
                           + "</KU>"
                             "<KU><KOD>2</KOD><MPSZ>1</MPSZ>"
                           + ring("P1_O", hole)
                           + "</KU>"
                             // too few points for their number, no outline, reaching out of the country
                             "<KU><KOD>3</KOD><MPSZ>1</MPSZ>"
                           + ring("P1_O", square(1'700'000, 6'300'000, 9)).replace(">5<", ">6<")
                           + "</KU>"
                             "<KU><KOD>4</KOD><MPSZ>0</MPSZ></KU>"
                             "<KU><KOD>5</KOD><MPSZ>1</MPSZ>"
                           + ring("P1_O", square(1'700'000, 6'630'000, 10'000))
                           + "</KU>"
                             "</KU></x>";
    QTemporaryDir folder;
    const QString path = folder.filePath("KU_Poly.xml");
    ASSERT_TRUE(writeFileSafely(path, xml));
    CUZK_RUIAN_KU_ALL areas;
    ASSERT_EQ(areas.load(path, 0), RuianLoaded);
    ASSERT_EQ(areas.list().size(), 3u);
    EXPECT_EQ(areas.list()[0].Border, std::vector<quint32>{5});
    EXPECT_EQ(areas.find(2)->box.max, geo::Point(1'520'000, 6'320'000));
    EXPECT_EQ(areas.find(3), nullptr);

    const struct {
        geo::Point point;
        quint32 area;
    } cases[] = {
        {{1'500'001, 6'300'001}, 1},
        {{1'500'000, 6'310'000}, 1}, // on its edge
        {{1'515'000, 6'315'000}, 2},
        {{1'510'000, 6'315'000}, 1}, // on the common edge: the first one
        {{1'600'005, 6'300'005}, 1}, // in its second polygon
        {{1'540'000, 6'300'000}, 0},
        {{1'705'000, 6'635'000}, 0},
        {{2'100'000, 6'300'000}, 0},
        {{1'500'000, 6'640'000}, 0},
        {{-1, -1}, 0},
    };
    for (const auto &[point, area] : cases)
        EXPECT_EQ(areas.FindKuAtPoint(point), area) << point.x << ' ' << point.y;
}

TEST(PackedOutline, GivesEveryRingBackToTheCentimetre)
{
    const geo::Ring far = {{-20'000'000.01, 0.63}, {20'000'000.99, -0.01}, {0, 0}};
    const geo::MultiPolygon outline = {{far, {square(1, 1, 2), {}, square(5, 5, 0.25)}}, {}, {square(-9, 9, 3), {}}};
    EXPECT_EQ(PackedOutline(outline).unpacked(), outline);
    const geo::MultiPolygon finer = {{{{1e300, NAN}, {-1e300, 0}, {1.004, -1.006}}, {}}}; // also after nonsense
    EXPECT_EQ(PackedOutline(finer).unpacked().at(0).outer.at(2), geo::Point(1, -1.01));
}

TEST(BoxGrid, TakesBoxesBeyondAllMeasure)
{
    const geo::Box all{{-1e308, -1e308}, {1e308, 1e308}};
    BoxGrid grid(all, 8, 8);
    grid.enter(all, 7);
    EXPECT_THAT(grid.near({}), testing::ElementsAre(7));
}

TEST(RuianAreas, PackedOrNotEveryPointHasItsArea)
{
    QTemporaryDir folder;
    RuianWorld world{.areas = 300};
    for (const bool packed : {false, true}) {
        world.packed = packed;
        world.writeIndex(folder.path());
        CUZK_RUIAN_KU_ALL areas;
        ASSERT_EQ(areas.load(folder.filePath("KU_Poly.xml"), 0), RuianLoaded);
        ASSERT_EQ(areas.list().size(), 300u);
        for (int number = 0; number < world.areas; ++number) {
            const CUZK_RUIAN_KU area = world.area(number);
            EXPECT_EQ(areas.list()[std::size_t(number)].outline.unpacked(), area.Poly);
            EXPECT_EQ(
                areas.FindKuAtPoint({(area.box.min.x + area.box.max.x) / 2, (area.box.min.y + area.box.max.y) / 2}),
                area.KOD);
        }
    }
}
