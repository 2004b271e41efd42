#include "map/tiles/tilewindow.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(TileWindow, TheFirstTileIsTheWholeWorld)
{
    EXPECT_EQ(TileWindow({0, 0, 0, 1, 1}).box(), geo::Box({{-20037508, -20037508}, {20037508, 20037508}}));
    EXPECT_EQ(metresPerPixel(0), 156543.03125);
    EXPECT_THAT(TileWindow({0, -1, -1, 3, 3}).tiles(), ElementsAre(Tile{0, 0, 0}));
}

TEST(TileWindow, PlacesHaveTheTilesOfThePublicMaps)
{
    const geo::Point prague{1605350, 6461340}; // 50.0875 N, 14.4211 E
    const TileWindow window = TileWindow::spanning(17, {worldPixel(prague, 17), QSize(1, 1)});
    EXPECT_EQ(window, TileWindow({17, 70786, 44403, 1, 1}));
    EXPECT_NEAR(window.groundMetresPerPixel(), 0.7663, 0.0001);
    EXPECT_NEAR(worldPoint(worldPixel(prague, 22), 22).y, prague.y, metresPerPixel(22));
}

TEST(TileWindow, AViewHasRoomToBePannedOnEverySide)
{
    for (const int left : {-300, 0, 127, 128, 255, 9'000'001}) {
        const QRect view(left, left + 77, 1920, 1024);
        const TileWindow window = TileWindow::around(16, view);
        EXPECT_TRUE(window.pixels().contains(view.adjusted(-128, -128, 128, 128))) << left;
        EXPECT_EQ(QSize(window.TilesX, window.TilesY), QSize(10, 6));
    }
}
