#include "map/layers/fixture.h"
#include "map/pictures/propertymaps.h"
#include "support/tile_server.h"

namespace {

constexpr QRgb red = 0xFFFF0000, blue = 0xFF0050FF;

struct PropertyMaps : MapFixture {
    PropertyMaps() { folders().mapCache = place.path(); }

    QImage drawn(const MapPicture &picture) const
    {
        EXPECT_TRUE(picture.isWritten()) << qPrintable(picture.error);
        return QImage(file.path).convertToFormat(QImage::Format_RGB32);
    }
    static qsizetype pixels(const QImage &picture, QRgb colour)
    {
        const auto *first = reinterpret_cast<const QRgb *>(picture.constBits());
        return std::count(first, first + picture.width() * picture.height(), colour);
    }

    TileServer server;
    LV_Item &sheet = load("house_with_garden.xml");
    const PictureFile file{place.filePath("map.png")};
};

} // namespace

TEST_F(PropertyMaps, EachHasTheShapeOfItsPlaceAndShowsWhatItIsAbout)
{
    const QImage all = drawn(renderSheetMap(sheet, {}, file));
    EXPECT_NEAR(double(all.width()) / all.height(), 17.5 / 11.1, 0.01);
    EXPECT_GT(pixels(all, red), 1000);

    const QImage one = drawn(renderPropertyMap(sheet, &sheet.Parcely[0], {.width = PrintedWidth::HalfPage}, file));
    EXPECT_NEAR(double(one.width()) / one.height(), 4.0 / 3, 0.01);
    EXPECT_GT(pixels(one, red), 500);

    const QImage later = drawn(renderPledgeMap(sheet, {.later = {sheet.Parcely[0].IdKN}}, {}, file));
    EXPECT_GT(pixels(later, blue), 500);
    EXPECT_EQ(pixels(later, red), 0);

    sheet.Parcely[1].IdKN = 1;
    sheet.Parcely[1].hasBuildingPart = false;
    EXPECT_EQ(renderPropertyMap(sheet, &sheet.Parcely[1], {}, file).result, MapPicture::NothingToShow);
}
