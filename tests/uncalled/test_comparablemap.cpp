#include "analysis/comparablelist.h"
#include "foundation/folders.h"
#include "support/tile_server.h"
#include "uncalled/comparablemap.h"

#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>

static bool shows(const QImage &picture, QRgb colour)
{
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.pixel(x, y) == colour)
                return true;
    return false;
}

TEST(MapOfAComparable, OnlyTheLastWishOfALivingReceiverIsAnswered)
{
    constexpr QRgb purple = 0xFF800080, green = 0xFF008000;
    const QTemporaryDir place;
    folders().mapCache = place.path();
    TileServer server;
    server.behave(TileServer::Slow);
    auto item = std::make_unique<AnalyzaItem>();
    item->db.POS_lon = 14.4;
    item->db.POS_lat = 50.1;
    QStringList answers;
    const auto ask = [&](QObject &receiver, const QString &file, QRgb colour, const char *name) {
        StartComparableMapRender(
            *item, {.colour = colour}, place.filePath(file), &receiver,
            [&answers, name](const MapPicture &picture) { answers += picture.isWritten() ? name : "failed"; });
    };
    QObject staying;
    ask(staying, "map.png", green, "first");
    ask(staying, "map.png", purple, "second");
    {
        QObject leaving;
        ask(leaving, "other.png", green, "gone");
    }
    item.reset();
    server.behave(TileServer::Good);

    ASSERT_TRUE(QTest::qWaitFor([&] { return !answers.isEmpty(); }, 120'000));
    EXPECT_EQ(answers, QStringList{"second"});
    EXPECT_TRUE(shows(QImage(place.filePath("map.png")), purple));
    folders() = {};
}
