#include "chapters/photoalbum.h"
#include "chapters/photomarks.h"
#include "support/test_files.h"
#include "support/valuation_fixture.h"

#include <QtEndian>

using testing::ElementsAre;
using Answer = user::Answer;

namespace {

class Photos : public ValuationFixture {
protected:
    ~Photos() override { PhotoAlbum::forgetAll(); }

    std::shared_ptr<PhotoAlbum> open(quint64 property = 123)
    {
        return PhotoAlbum::open(PhotoPlace::property(folder, property));
    }
    QString camera(const QString &name, QSize size = {80, 60}, bool isUpright = false)
    {
        return photoFile(place.filePath("camera/" + name), size, isUpright);
    }
    QStringList archived() const { return fileNames(folder + "/ARCHIV", "*.*"); }
    // Nothing can be written there until the folder is removed.
    static void block(const QString &path)
    {
        QFile::remove(path);
        QDir().mkdir(path);
    }

    const QString folder = g_Posudek.folders.foto;
};

bool isBlue(const QImage &picture, int x, int y)
{
    return qRed(picture.pixel(x, y)) < 60;
}

} // namespace

TEST_F(Photos, AreReducedAndStandUprightWhileOriginalsStayAsTheyAre)
{
    const QStringList files = {camera("na výšku.JPG", {2000, 1500}, true), camera("malá.jpg", {600, 400}),
                               camera("široká.jpg", {3000, 801})};
    open()->insertFiles(files);

    const auto album = open();
    ASSERT_EQ(album->count(), 3);
    const QSize sizes[] = {{600, 800}, {600, 400}, {800, 213}};
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(album->picturePath(i), folder + QString("/123_0%1.jpg").arg(i));
        EXPECT_EQ(QImage(album->picturePath(i)).size(), sizes[i]);
        EXPECT_EQ(bytesOf(folder + "/ARCHIV/" + *album->photo(i).arch_fname), bytesOf(files[i]));
    }
    EXPECT_TRUE(isBlue(QImage(album->picturePath(0)), 590, 10));
    EXPECT_THAT(user.heard, testing::IsEmpty());
}

TEST_F(Photos, GoAlongWithABuildingThatBecomesPartOfAParcel)
{
    const KN_Parcela_Ex &parcel = load("house_with_garden.xml").Parcely.at(0);
    const auto imported = open(parcel.SOUCASTI_STAVBA.IdKN);
    imported->insertFiles({camera("dům.jpg")});
    imported->setCaption(0, "od silnice");
    PhotoAlbum::followBuildings(g_Posudek);
    const auto album = open(parcel.IdKN);
    ASSERT_EQ(album->count(), 1);
    EXPECT_EQ(album->photo(0).text, "od silnice");
    EXPECT_TRUE(QFile::exists(album->picturePath(0)));
    EXPECT_EQ(open(parcel.SOUCASTI_STAVBA.IdKN)->count(), 0);
}

TEST_F(Photos, WhatIsNoPictureIsNamedAndTakesNoPlace)
{
    const auto album = PhotoAlbum::open(PhotoPlace::introduction(folder));
    const QString letter = fileWith(place.filePath("dopis.jpg"), "Vážený pane");
    album->insertFiles({letter});
    EXPECT_THAT(fileNames(folder, "*.*") + archived(), testing::IsEmpty());
    ASSERT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(user.heard[0].contains(letter));

    album->insertFiles({letter, camera("a.jpg"), camera("b.jpg"), camera("c.jpg")});
    album->insertClip(QImage(camera("d.jpg")));
    EXPECT_THAT(fileNames(folder, "*.*"), ElementsAre("Uvod.xml", "Uvod_00.jpg", "Uvod_01.jpg"));
    EXPECT_THAT(archived(), ElementsAre("a.jpg", "b.jpg"));
}

TEST_F(Photos, OneThatCameOnlyInPartIsNamed)
{
    const QByteArray whole = bytesOf(camera("celá.jpg", {800, 600})), small = bytesOf(camera("náhled.jpg"));
    QByteArray length(2, 0);
    qToBigEndian(quint16(small.size() + 2), length.data());
    const QByteArray half = whole.first(whole.size() / 2);
    const QString cut = fileWith(place.filePath("useknutá.jpg"), half),
                  withThumbnail = fileWith(place.filePath("s náhledem.jpg"),
                                           QByteArray(half).insert(2, "\xff\xe1" + length + small)),
                  withMore = fileWith(place.filePath("s videem.jpg"), whole + "mdat");
    open()->insertFiles({cut, withThumbnail, withMore});
    EXPECT_EQ(open()->count(), 3);
    ASSERT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(user.heard[0].endsWith(cut + "\r\n" + withThumbnail)) << user.heard[0].toStdString();
}

TEST_F(Photos, NamesakesInTheArchiveAreAskedAbout)
{
    const auto album = open();
    const QByteArray first = bytesOf(camera("DSC01.jpg"));
    album->insertFiles({camera("DSC01.jpg")});
    const QString other = camera("dsc01.jpg", {40, 40});
    user.willAnswer({Answer::No, Answer::Cancel, Answer::No});
    album->insertFiles({other, other, other});
    EXPECT_THAT(archived(), ElementsAre("dsc01.001.jpg", "dsc01.002.jpg", "DSC01.jpg"));
    EXPECT_EQ(bytesOf(folder + "/ARCHIV/DSC01.jpg"), first);
    user.willAnswer({Answer::Yes});
    album->insertFiles({other});
    EXPECT_EQ(bytesOf(folder + "/ARCHIV/DSC01.jpg"), bytesOf(other));
    EXPECT_EQ(album->count(), 4);
}

TEST_F(Photos, OriginalsThatNoListNamesStayAndAreTakenUnasked)
{
    const QStringList files = {camera("a.jpg"), camera("b.jpg")};
    open()->insertFiles(files);
    PhotoAlbum::forgetAll();
    ASSERT_TRUE(QFile::remove(folder + "/123.xml")); // the program was killed before it wrote the list
    camera("b.jpg", {50, 50});                       // another one of that name
    user.willAnswer({Answer::No});
    open()->insertFiles(files);
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_THAT(archived(), ElementsAre("a.jpg", "b.001.jpg", "b.jpg"));
    EXPECT_EQ(open()->count(), 2);
}

TEST_F(Photos, OneThatWasJustAddedIsNeverTakenForAForgottenOriginal)
{
    const QString forgotten = camera("karta2/a.jpg"), first = camera("karta1/a.jpg", {50, 50});
    fileWith(folder + "/ARCHIV/a.jpg", bytesOf(forgotten));
    user.willAnswer({Answer::Yes, Answer::No});
    open()->insertFiles({first, forgotten});
    EXPECT_EQ(user.heard.size(), 2);
    EXPECT_EQ(bytesOf(folder + "/ARCHIV/a.jpg"), bytesOf(first));
    EXPECT_EQ(bytesOf(folder + "/ARCHIV/a.001.jpg"), bytesOf(forgotten));
}

TEST_F(Photos, EveryOriginalIsFoundByItsStoredName)
{
    const QImage clip(camera("clip.jpg", {1000, 500}));
    open()->insertFiles({camera(QString(120, 'x') + ".jpg"), camera("aux.jpg")});
    open()->insertClip(clip);
    open()->insertClip(clip);
    const auto album = open();
    ASSERT_EQ(album->count(), 4);
    EXPECT_EQ(archived().size(), 4);
    for (int i = 0; i < album->count(); ++i)
        EXPECT_THAT(archived(), testing::Contains(*album->photo(i).arch_fname));
    EXPECT_EQ(QImage(folder + "/ARCHIV/" + *album->photo(3).arch_fname).size(), clip.size());
}

TEST_F(Photos, DeletingKeepsCaptionsNumbersAndSharedOriginals)
{
    const auto album = open();
    album->insertFiles({camera("a.jpg"), camera("b.jpg"), camera("c.jpg")});
    user.willAnswer({Answer::Yes});
    open(456)->insertFiles({camera("a.jpg")});
    album->setCaption(1, "Dvůr");
    album->remove(0); // answered No
    EXPECT_EQ(album->count(), 3);

    user.willAnswer({Answer::Yes, Answer::Yes});
    album->remove(2);
    album->remove(0);
    EXPECT_THAT(archived(), ElementsAre("a.jpg", "b.jpg"));
    album->insertFiles({camera("d.jpg")});
    EXPECT_THAT(fileNames(folder, "123_*"), ElementsAre("123_01.jpg", "123_03.jpg"));
    EXPECT_EQ(*open()->photo(0).text, "Dvůr");

    user.willAnswer({Answer::Yes});
    open(456)->remove(0);
    EXPECT_THAT(archived(), ElementsAre("b.jpg", "d.jpg"));
}

TEST_F(Photos, AListThatCannotBeWrittenLosesNothing)
{
    open()->insertFiles({camera("a.jpg")});
    const auto album = open();
    album->setCaption(0, "Štít");
    block(folder + "/123.xml");
    user.willAnswer({Answer::Yes});
    album->remove(0);
    EXPECT_FALSE(album->picturePath(0).isEmpty());
    EXPECT_EQ(*open()->photo(0).text, "Štít");

    QDir().rmdir(folder + "/123.xml");
    ChangedFiles files;
    PhotoAlbum::addChanged(g_Posudek, files);
    EXPECT_TRUE(files.save());
    PhotoAlbum::forgetAll();
    EXPECT_EQ(*open()->photo(0).text, "Štít");
}

TEST_F(Photos, ThoseOfADamagedListAreNotWrittenOver)
{
    open()->insertFiles({camera("a.jpg"), camera("b.jpg")});
    fileWith(folder + "/123.xml", "<FotoDoc><FotoSez");
    const auto album = open();
    EXPECT_EQ(user.heard.size(), 1);
    album->insertFiles({camera("c.jpg")});
    EXPECT_EQ(*album->photo(0).foto_fname, "123_02.jpg");
    EXPECT_EQ(fileNames(folder, "123.xml.vadny*").size(), 1);
}

TEST_F(Photos, MarksGoIntoACopyWhichAloneIsTurned)
{
    const auto album = open();
    album->insertFiles({camera("a.jpg")});
    const QByteArray plain = bytesOf(album->picturePath(0));
    MarkedPhoto photo(album->photo(0), folder);
    photo.add({}, {60, 45});
    block(folder + "/123_00_mark.jpg");
    photo.save();
    EXPECT_EQ(photo.savedCopy(), "");
    EXPECT_EQ(user.heard.size(), 1);

    QDir().rmdir(folder + "/123_00_mark.jpg");
    photo.save();
    album->setMarkedCopy(0, photo.savedCopy());
    album->turn(0, PhotoAlbum::Left);
    const QImage turned(folder + "/123_00_mark.jpg");
    ASSERT_EQ(turned.size(), QSize(60, 80));
    EXPECT_TRUE(isBlue(turned, 5, 75));
    EXPECT_LT(qGreen(turned.pixel(45, 20)), 60);
    EXPECT_EQ(bytesOf(folder + "/123_00.jpg"), plain);

    MarkedPhoto again(album->photo(0), folder);
    user.willAnswer({Answer::Yes});
    again.removeMarks();
    again.save();
    EXPECT_EQ(again.savedCopy(), "");
    EXPECT_THAT(fileNames(folder, "*.jpg"), ElementsAre("123_00.jpg"));
}

TEST(PhotoMarks, EachArrowEndsOnThePointAndComesFromItsSide)
{
    const QPoint point(70, 70);
    for (int shape = 0; shape < PhotoMark::ShapeCount; ++shape)
        for (const auto size : {PhotoMark::Small, PhotoMark::Medium, PhotoMark::Large}) {
            QImage picture(140, 140, QImage::Format_Grayscale8);
            picture.fill(Qt::white);
            const bool isTransparent = size == PhotoMark::Medium;
            PhotoMark{PhotoMark::Shape(shape), size, isTransparent}.drawOn(picture, point);
            const QPoint side(shape % 3 - 1, shape / 3 - 1);
            for (const int distance : {3, 18})
                EXPECT_EQ(picture.pixel(point + side * distance), isTransparent ? qRgb(255, 127, 127) : qRgb(255, 0, 0))
                    << shape << ' ' << size;
            const QPoint beyond = shape == PhotoMark::Dot ? QPoint(20, 0) : -side * 3;
            EXPECT_EQ(picture.pixel(point + beyond), qRgb(255, 255, 255)) << shape << ' ' << size;
        }
}
