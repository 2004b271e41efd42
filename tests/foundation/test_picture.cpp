#include "foundation/picture.h"

#include <QTemporaryDir>

#include <gmock/gmock.h>

TEST(Picture, TransparentPartsBecomeWhite)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("obrázek.jpg");
    QImage picture(40, 20, QImage::Format_ARGB32_Premultiplied);
    picture.setDevicePixelRatio(2);
    picture.fill(Qt::transparent);
    for (int y = 0; y < 20; ++y)
        for (int x = 0; x < 16; ++x)
            picture.setPixelColor(x, y, Qt::blue);
    EXPECT_EQ(SaveCImageAsJpeg(picture, path), 0);
    const QImage back(path);
    EXPECT_EQ(back.size(), picture.size());
    EXPECT_GT(back.pixelColor(3, 10).blue(), 240);
    EXPECT_LT(back.pixelColor(3, 10).red(), 15);
    EXPECT_EQ(back.pixelColor(36, 10), QColor(Qt::white));
    EXPECT_EQ(SaveCImageAsJpeg(picture, folder.filePath("není/x.jpg")), -1);
}

TEST(Picture, PhotographsOfLargeCamerasAreRead)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("foto.jpg");
    QImage picture(8160, 6120, QImage::Format_RGB32);
    picture.fill(Qt::blue);
    ASSERT_EQ(SaveCImageAsJpeg(picture, path), 0);
    EXPECT_EQ(loadPicture(path).size(), picture.size());
}
