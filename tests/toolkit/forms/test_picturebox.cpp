#include "support/test_user.h"
#include "toolkit/forms/picturebox.h"

#include <QApplication>
#include <QClipboard>
#include <QFile>
#include <QTemporaryDir>

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {
class Picture : public testing::Test {
protected:
    Picture()
    {
        box.resize(400, 400);
        box.LoadImageFile(path);
    }
    QString file(const QString &name, const QSize &size)
    {
        QImage image(size, QImage::Format_RGB32);
        image.fill(Qt::red);
        image.save(place.filePath(name));
        return place.filePath(name);
    }
    QTemporaryDir place;
    QString path = place.filePath("foto.jpg");
    PictureBox box;
    TestUser user;
};
} // namespace

TEST_F(Picture, IsKeptSmallAndShownLarge)
{
    EXPECT_TRUE(box.isEmpty());
    EXPECT_TRUE(box.takeFile(file("a.png", {800, 600}), 300));
    EXPECT_EQ(QImage(path).size(), QSize(300, 225));

    box.LoadImageFile(file("b.png", {100, 50}));
    const QImage shown = box.grab().toImage();
    EXPECT_EQ(shown.pixelColor(200, 110), Qt::red);
    EXPECT_EQ(shown.pixelColor(200, 290), Qt::red);
    EXPECT_NE(shown.pixelColor(200, 90), Qt::red);
}

TEST_F(Picture, WhatCantBeReadIsToldAndLeavesTheFile)
{
    box.takeFile(file("a.png", {10, 10}), 100);
    QFile broken(place.filePath("broken.jpg"));
    ASSERT_TRUE(broken.open(QIODevice::WriteOnly));
    EXPECT_FALSE(box.takeFile(broken.fileName(), 100));
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_FALSE(box.isEmpty());
}

TEST_F(Picture, ComesFromTheClipboardAndGoesOnlyWhenWanted)
{
    QApplication::clipboard()->setText("text");
    EXPECT_EQ(box.PasteFromClipboard(100), -1);
    QImage image(10, 10, QImage::Format_RGB32);
    image.fill(Qt::blue);
    QApplication::clipboard()->setImage(image);
    user.willAnswer({user::Answer::No, user::Answer::Yes, user::Answer::No, user::Answer::Yes});
    EXPECT_EQ(box.PasteFromClipboard(100), -1);
    EXPECT_FALSE(QFile::exists(path));
    EXPECT_EQ(box.PasteFromClipboard(100), 0);
    EXPECT_FALSE(box.isEmpty());
    box.DeletePicture();
    EXPECT_TRUE(QFile::exists(path));
    box.DeletePicture();
    EXPECT_FALSE(QFile::exists(path));
    EXPECT_TRUE(box.isEmpty());
    box.DeletePicture();
    EXPECT_EQ(user.heard.size(), 5);
}
