// Analyses on their way to another valuation.
#include "foundation/zip.h"
#include "support/analyses_fixture.h"
#include "support/price_samples.h"
#include "support/test_files.h"
#include "valuation/comparables.h"
#include "valuation/head.h"
#include "views/analysis/archivecommands.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using user::Answer;

namespace {

class Archives : public AnalysesFixture {
protected:
    static QUuid add(AnalyzaList &list, double price)
    {
        return list.add({.kategorie_druh = category::Residential, .vymera = 100, .cena = price}).id();
    }
    QString save(AnalysisKind kind)
    {
        user.willAnswer({Answer::Yes});
        saveAnalysisArchive(kind);
        return analysisArchivePath(*g_Posudek.head, kind);
    }
    void load(const QString &path)
    {
        user.willAnswer({Answer::Yes});
        loadAnalysisArchive(AnalysisKind::Market, path);
    }
    static QStringList filesIn(const QString &path)
    {
        ZipReader archive;
        EXPECT_TRUE(archive.load(path));
        return archive.names().filter(".");
    }
    std::string lastHeard() const { return user.heard.last().toStdString(); }
};

} // namespace

TEST_F(Archives, ComparablesTravelWithoutTheirAdjustments)
{
    EXPECT_THAT(filesIn(save(AnalysisKind::Rent)), IsEmpty());

    const QUuid replaced = add(g_Analyzy.PI, 1'000'000), lost = add(g_Analyzy.PP, 2'000'000),
                rent = add(g_Analyzy.VI, 9000);
    const QByteArray photo = bytesOf(photoFile(g_Analyzy.PP.GetPhotoPath(lost, 0)));
    AnalyzaItem *edited = g_Analyzy.PI.find(replaced);
    edited->db.cena = 1'234'567;
    edited->db.changed = true;
    const QString archive = save(AnalysisKind::Market);
    EXPECT_THAT(lastHeard(), HasSubstr("/A_TRHU_" + valuationFolderName(identity).toStdString() + ".zip"));
    const auto name = [](const QString &form, const QUuid &id) { return form.arg(id.toString(QUuid::WithoutBraces)); };
    EXPECT_THAT(filesIn(archive), UnorderedElementsAre(name("PI/DB_%1.xml", replaced), name("PP/DB_%1.xml", lost),
                                                       name("PP/%1.jpg", lost)));
    EXPECT_THAT(filesIn(save(AnalysisKind::Rent)), ElementsAre(name("VI/DB_%1.xml", rent)));

    g_Analyzy.PP.DeleteItem(lost);
    const QUuid own = add(g_Analyzy.PI, 3'000'000);
    edited = g_Analyzy.PI.find(replaced);
    edited->db.cena = 1;
    edited->upr.K2_popis = "horší poloha";
    edited->db.changed = edited->upr.changed = true;
    load(archive);

    ASSERT_TRUE(g_Analyzy.PI.find(replaced) && g_Analyzy.PI.find(own) && g_Analyzy.PP.find(lost));
    EXPECT_EQ(g_Analyzy.PI.find(replaced)->db.cena, 1'234'567);
    EXPECT_EQ(g_Analyzy.PI.find(replaced)->upr.K2_popis, "horší poloha");
    EXPECT_EQ(bytesOf(g_Analyzy.PP.GetPhotoPath(lost, 0)), photo);
    EXPECT_EQ(g_Posudek.marketEvaluation->List.at(0).cena_median, 20'000);
}

TEST_F(Archives, WhatIsSwitchedOffStaysAtHomeAndTheSameSaleOrAdvertIsNotDoubled)
{
    KN_CenovyUdaj sale;
    sale.Rizeni_id = 4711;
    sale.TypCU = SaleKind::Land;
    sale.Nemovitosti.emplace_back();
    const auto take = [&](double price) {
        sale.cena = price;
        g_Analyzy.PP_P.AddCenovyUdaj(sale);
        PorovnavaciDB advert{.typ = ListingType::Sale, .url = "https://portal.example/1", .vymera = 1, .cena = price};
        g_Analyzy.AddFromWeb(advert, false, methods());
    };
    take(2);
    photoFile(g_Analyzy.PI.GetPhotoPath(g_Analyzy.PI.items.at(0).id(), 1));
    const QUuid outlier = add(g_Analyzy.PI, 5);
    g_Analyzy.PI.SetDisabled(outlier, true);
    const QString archive = save(AnalysisKind::Market);
    EXPECT_THAT(lastHeard(), HasSubstr("Vypnuté nemovitosti se neukládají: 1"));
    EXPECT_THAT(filesIn(archive).filter(outlier.toString(QUuid::WithoutBraces)), IsEmpty());

    // Elsewhere the same two were found, too.
    for (AnalyzaList *list : {&g_Analyzy.PP_P, &g_Analyzy.PI})
        while (!list->items.empty())
            list->DeleteItem(list->items.front().id());
    take(1);
    const QUuid ofSale = g_Analyzy.PP_P.items.at(0).id(), ofAdvert = g_Analyzy.PI.items.at(0).id();
    g_Analyzy.PI.items[0].upr.K2_popis = "horší poloha";
    g_Analyzy.PI.SetDisabled(ofAdvert, true);
    load(archive);
    ASSERT_EQ(g_Analyzy.PP_P.items.size() + g_Analyzy.PI.items.size(), 2u);
    ASSERT_TRUE(g_Analyzy.PP_P.find(ofSale) && g_Analyzy.PI.find(ofAdvert));
    EXPECT_EQ(g_Analyzy.PP_P.find(ofSale)->cu.cena, 2);
    const AnalyzaItem &advert = *g_Analyzy.PI.find(ofAdvert);
    EXPECT_EQ(std::tuple(advert.db.cena, advert.isActive(), *advert.upr.K2_popis),
              std::tuple(2, false, "horší poloha"));
    EXPECT_TRUE(FileExists(g_Analyzy.PI.GetPhotoPath(ofAdvert, 1)));
}

TEST_F(Archives, OneThatIsDamagedOrLeavesTheFolderChangesNothing)
{
    const QString path = place.filePath("A_TRHU_x.zip");
    const auto expectRefused = [&](const char *reason) {
        load(path);
        EXPECT_THAT(lastHeard(), HasSubstr(reason));
        EXPECT_FALSE(FileExists(g_Analyzy.PI.folder + "/first.jpg"));
    };
    for (const QString &name :
         {QString("../out.xml"), {"PI\\..\\..\\out.xml"}, {"C:out.xml"}, {"\\out.xml"}, place.filePath("out.xml")}) {
        SCOPED_TRACE(name.toStdString());
        writeZip(path, {{"PI/first.jpg", "1"}, {name, "2"}});
        expectRefused("mimo adresář");
    }

    writeZip(path, {{"PI/first.jpg", "1"}, {QString("a/").repeated(1000) + "deep.xml", "2"}});
    expectRefused("dlouhým názvem");

    writeZip(path, {{"PI/first.jpg", "1"}, {"PI/second", "content"}});
    const QByteArray sound = bytesOf(path);
    constexpr int modeInDirectory = 40;
    fileWith(path, QByteArray(sound).replace(sound.lastIndexOf("PK\1\2") + modeInDirectory, 2, "\xff\xa1")); // a link
    expectRefused("mimo adresář");
    fileWith(path, QByteArray(sound).replace("content", "changed"));
    expectRefused("nelze rozbalit");
    fileWith(path, sound.chopped(30));
    expectRefused("poškozený");

    writeZip(path, {{"pi\\first.jpg", "1"}});
    load(path);
    EXPECT_EQ(bytesOf(g_Analyzy.PI.folder + "/first.jpg"), "1");
    writeZip(path, {{"./Pi/FIRST.JPG", "2"}});
    load(path);
    EXPECT_EQ(bytesOf(g_Analyzy.PI.folder + "/first.jpg"), "2");
}

TEST_F(Archives, OneThatCannotBeWrittenIsReported)
{
    QDir().mkpath(analysisArchivePath(*g_Posudek.head, AnalysisKind::Market));
    save(AnalysisKind::Market);
    EXPECT_THAT(lastHeard(), HasSubstr("došlo k chybě (-3)\r\n\r\nCesta vede ke složce"));

    const QString path = place.filePath("A_TRHU_x.zip");
    writeZip(path, {{"PI/first.jpg", "1"}, {"PI/second.jpg", "2"}});
    QDir().mkpath(g_Analyzy.PI.folder + "/second.jpg");
    load(path);
    EXPECT_THAT(lastHeard(), HasSubstr("Nelze zapsat soubor " + g_Analyzy.PI.folder.toStdString() + "/second.jpg"));
}
