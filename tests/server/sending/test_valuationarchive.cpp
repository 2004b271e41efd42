#include "foundation/filelinks.h"
#include "foundation/job.h"
#include "foundation/zip.h"
#include "server/valuationarchive.h"
#include "support/test_files.h"

#include <QTemporaryDir>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class ValuationArchive : public testing::Test {
protected:
    ValuationArchive()
    {
        for (const char *name : {"7.xml", "lock.txt", "EXPORT/Posudek.docx", "EXPORT/PrehledNemovitosti.xlsx",
                                 "EXPORT/ZP_1.zip", "FOTO/Žlutý dům.jpg", "FOTO/ARCHIV/IMG_1.JPG", "PODKLADY/mapa.zip",
                                 "PODKLADY/A_TRHU_7_2026-1-0_Dum.zip", "PODKLADY/.skryté/a"})
            fileWith(valuation + '/' + name, QByteArray(name).repeated(1000));
        QDir(valuation).mkdir("LISTINY");
        fileWith(place.filePath("jiný disk/video.mp4"), "film");
        QFile::link(place.filePath("jiný disk"), valuation + "/UZPLAN");
    }

    // What comes out, by name; folders are empty. Every content is checked.
    QStringList unpacked(const QString &path)
    {
        ZipReader archive;
        EXPECT_TRUE(archive.load(path));
        for (qsizetype i = 0; i < archive.names().size(); ++i) {
            const QString name = archive.names()[i], original = place.filePath(name);
            EXPECT_EQ(archive.read(i), name.endsWith('/') ? QByteArray("") : bytesOf(original)) << name.toStdString();
        }
        return archive.names();
    }

    QTemporaryDir place;
    const QString valuation = place.filePath("7_2026-1-0_Dum");
    Progress2 job;
};

} // namespace

TEST_F(ValuationArchive, GivesTheFolderBackWhereverItIsUnpacked)
{
    // The user may choose a folder of the valuation itself.
    const auto pack = [&](PhotoArchive photos) {
        const QString archive = valuation + "/PODKLADY/" + valuationArchiveName(valuation, photos);
        EXPECT_EQ(ZipValuation(valuation, photos, archive, job), 0);
        return unpacked(archive);
    };
    QStringList all = {"",
                       "7.xml",
                       "EXPORT/",
                       "EXPORT/Posudek.docx",
                       "FOTO/",
                       "FOTO/ARCHIV/",
                       "LISTINY/",
                       "PODKLADY/",
                       "PODKLADY/.skryté/",
                       "PODKLADY/.skryté/a",
                       "PODKLADY/A_TRHU_7_2026-1-0_Dum.zip",
                       "PODKLADY/mapa.zip",
                       "UZPLAN/",
                       "UZPLAN/video.mp4",
                       "FOTO/Žlutý dům.jpg"};
    for (QString &name : all)
        name.prepend("7_2026-1-0_Dum/");
    EXPECT_THAT(pack(PhotoArchive::LeftOut), testing::UnorderedElementsAreArray(all));
    all += "7_2026-1-0_Dum/FOTO/ARCHIV/IMG_1.JPG";
    EXPECT_THAT(pack(PhotoArchive::Packed), testing::UnorderedElementsAreArray(all));
    EXPECT_THAT(fileNames(valuation + "/PODKLADY", "*Dum.zip"),
                ElementsAre("7_2026-1-0_Dum.zip", "A_TRHU_7_2026-1-0_Dum.zip", "NF_7_2026-1-0_Dum.zip"));
}

TEST_F(ValuationArchive, LeavesOutWhatLinksLeadTo)
{
    ASSERT_TRUE(QFile::link(valuation + "/7.xml", valuation + "/PODKLADY/uvnitř.xml"));
    const QStringList links = linksLeadingOut(valuation);
    EXPECT_THAT(links, ElementsAre("UZPLAN"));
    const QString archive = place.filePath("a.zip");
    EXPECT_EQ(ZipValuation(valuation, PhotoArchive::Packed, archive, job, nullptr, links), 0);
    const QStringList names = unpacked(archive);
    EXPECT_TRUE(names.filter("UZPLAN").isEmpty());
    EXPECT_TRUE(names.contains("7_2026-1-0_Dum/PODKLADY/uvnitř.xml"));
}

TEST_F(ValuationArchive, OneThatIsStoppedOrFailsLeavesTheOlderOne)
{
    const QString folder = place.filePath("cíl"), archive = fileWith(folder + "/a.zip", "starý");
    const auto expectOlderOne = [&] {
        EXPECT_EQ(bytesOf(archive), "starý");
        EXPECT_THAT(fileNames(folder, "*"), ElementsAre("a.zip"));
    };
    ASSERT_TRUE(QFile::link(place.filePath("není"), valuation + "/DKARTY")); // nobody misses what isn't there
    job.abort();
    EXPECT_EQ(ZipValuation(valuation, PhotoArchive::Packed, archive, job), Progress2::Aborted);
    expectOlderOne();

    Progress2 second;
    QString error;
    ASSERT_TRUE(QFile::link("/proc/self/mem", valuation + "/vadný")); // can be opened but not read
    EXPECT_EQ(ZipValuation(valuation, PhotoArchive::Packed, archive, second, &error), -3);
    EXPECT_FALSE(error.isEmpty());
    expectOlderOne();
    EXPECT_EQ(ZipValuation(place.filePath("přejmenované"), PhotoArchive::Packed, archive, second, &error), -3);
    EXPECT_THAT(error.toStdString(), HasSubstr("přejmenované"));
    expectOlderOne();
    EXPECT_FALSE(packFiles(archive, {{"a", valuation + "/7.xml"}, {"b", place.filePath("smazaný")}}, &error));
    EXPECT_THAT(error.toStdString(), HasSubstr("smazaný"));
    expectOlderOne();
    EXPECT_EQ(ZipValuation(valuation, PhotoArchive::Packed, archive + "/b.zip", second, &error), -2);
    EXPECT_EQ(error, "Část cesty není složka.");
}
