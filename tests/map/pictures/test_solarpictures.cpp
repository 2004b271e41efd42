#include "foundation/files.h"
#include "map/layers/fixture.h"
#include "map/pictures/solarpictures.h"
#include "support/sample_roofs.h"
#include "support/tile_server.h"

namespace {

struct SolarPictures : MapFixture {
    SolarPictures()
    {
        folders().mapCache = place.path();
        addRoof(house, id);
        LoadSolarNem(g_Posudek.folders.solar, id, record);
    }

    // How many pixels have a red that neither map has.
    qsizetype redPixels(const MapPicture &drawn) const
    {
        EXPECT_TRUE(drawn.isWritten()) << qPrintable(drawn.error);
        const QImage picture(file.path);
        EXPECT_NEAR(double(picture.width()) / picture.height(), 17.5 / 13, 0.01);
        qsizetype count = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                count += picture.pixel(x, y) == 0xFFFF0000;
        return count;
    }

    TileServer server;
    const LV_Item &house = load("house_with_garden.xml");
    const quint64 id = buildingsOn(house).at(0);
    const CUZK_RUIAN_Stavba &building = *g_RuianManager.FindKU(house.KU_Kod)->FindOnParcel(id).at(0);
    const PictureFile file{place.filePath("picture.png")};
    Solar_Nem record;
};

} // namespace

TEST_F(SolarPictures, ShowTheBuildingAndThePanelsThatAreLeft)
{
    EXPECT_GT(redPixels(renderBuildingMap(record, building, file)), 300);

    const qsizetype most = redPixels(renderRoofPicture(record, file));
    EXPECT_GT(most, 3000);
    record.Panely[0].switchedOff = true;
    EXPECT_LT(redPixels(renderRoofPicture(record, file)), most);
    record.solar_check = record.solar_nevhodne = true;
    EXPECT_EQ(redPixels(renderRoofPicture(record, file)), 0) << "the roof was rejected";
}

TEST_F(SolarPictures, TellWhyThereIsNone)
{
    const auto expectNone = [this](BuiltMap::Result why, auto render) {
        ASSERT_TRUE(writeFileSafely(file.path, "an earlier picture"));
        EXPECT_EQ(render().map, why);
        EXPECT_FALSE(FileExists(file.path));
    };
    const auto roofs = [this] { return renderRoofPicture(record, file); };
    record.box.max.x += 3000;
    expectNone(BuiltMap::TooLarge, roofs);
    record.box = {};
    expectNone(BuiltMap::EmptyBox, roofs);
    expectNone(BuiltMap::EmptyBox, [this] { return renderBuildingMap(record, building, file); });
}
