#include "datacard/card.h"
#include "documents/word/worddocument.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "map/tiles/buildmap.h"
#include "reports/solar/fvebatch.h"
#include "reports/solar/fvereport.h"
#include "support/own_trash.h"
#include "support/sample_roofs.h"
#include "support/sample_valuation.h"
#include "support/test_files.h"
#include "support/tile_server.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

#include <QDeadlineTimer>
#include <QDir>

#include <gmock/gmock.h>

#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

// A farm with six barns, of which a batch writes.
class FveReports : public testing::Test {
protected:
    FveReports()
    {
        PM_Solar &settings = g_Posudek.metodika->Solar;
        settings.report_format = 1;
        settings.file_item = {1}; // the cadastre's id
    }

    // The log without its last line, and that one.
    std::pair<std::string, std::string> run(bool onlyNew = false)
    {
        Progress2 job;
        writeFveReports(g_Posudek, onlyNew, job);
        result = job.result;
        EXPECT_THAT(sample.user.heard, IsEmpty());
        const QStringList parts = job.log().split("\r\nHOTOVO");
        return {parts[0].toStdString(), parts.value(1).section(')', 1).toStdString()};
    }
    QStringList exported() const { return QDir(g_Posudek.folders.exports).entryList(QDir::Files); }
    QString nameOf(std::size_t barn) const { return QString("FVE_%1.docx").arg(barns[barn]); }
    std::string textOf(std::size_t barn) const { return fveBuildings(g_Posudek).at(barn).text.toStdString() + "\r\n"; }

    TileServer tiles;
    SampleValuation sample{SampleValuation::Farm};
    LV_Item &farm = sample.sheet();
    const std::vector<quint64> barns = buildingsOn(farm);
    int result = 0;
};

} // namespace

TEST_F(FveReports, ABatchTellsOfEachBuildingInTheirOrder)
{
    addRoof(farm, barns[1]);
    addRoof(farm, barns[2], [](Solar_Nem &record) { record.Ruian_s = 1; });
    addRoof(farm, barns[3]);
    addRoof(farm, barns[4], [](Solar_Nem &record) { record.IdKn_s -= 1; });
    addRoof(farm, barns[5], [&](Solar_Nem &record) { record.IdKn_s = barns[3]; });
    ASSERT_TRUE(writeFileSafely(g_Posudek.folders.exports + '/' + nameOf(1), "of last year"));
    ASSERT_TRUE(writeFileSafely(g_Posudek.folders.exports + '/' + nameOf(2), "of last year"));

    const std::string none = "   Nemá solární data\r\n", before = "  vypsáno dříve\r\n",
                      unknown = " RUIAN stavby nenalezen\r\n   Error\r\n";
    const auto [log, summary] = run(true);
    EXPECT_EQ(log, textOf(0) + none + textOf(1) + before + textOf(2) + before + textOf(3) + textOf(4) + textOf(5));
    EXPECT_EQ(summary, "   Zpracováno 3,  Vynecháno 2,  Bez soláru 1");
    EXPECT_EQ(result, Progress2::Done);
    EXPECT_THAT(exported(), SizeIs(5));
    EXPECT_THAT(exported(), testing::Contains(QString("FVE_%1_%2.docx").arg(barns[3]).arg(barns[5])));

    const auto [again, errors] = run();
    EXPECT_THAT(again, HasSubstr(textOf(2) + unknown + textOf(3)));
    EXPECT_EQ(errors, "   Zpracováno 4,  Bez soláru 1,  CHYBNÉ 1\r\n\r\n" + textOf(2) + " RUIAN stavby nenalezen\r\n");
    EXPECT_EQ(result, Progress2::DoneWithErrors);
    const QString text = WordDocument(g_Posudek.folders.exports + '/' + nameOf(1)).plainText();
    EXPECT_EQ(text.count(QChar::ObjectReplacementCharacter), 2) << "the map and the photograph";
}

TEST_F(FveReports, ABuildingOnTwoSheetsHasOneReport)
{
    addRoof(farm, barns[1]);
    LV_Item &other = sample.addSheet("house_with_garden.xml");
    KN_Stavba_Ex &again = other.Stavby.emplace_back();
    again.IdKN = barns[1];
    again.inSubject = true;
    run();
    EXPECT_THAT(exported(), ElementsAre(nameOf(1)));
}

TEST_F(FveReports, EachReportOfASharedNameHasItsBuildingsIdAndFormerOnesGo)
{
    const OwnTrash trash(sample.place.filePath("home"));
    g_Posudek.metodika->Solar.file_item = {9, 7}; // whether it is unsuitable, and the owner's number
    const QString owner = QString::number(farm.Vlastnici.at(0).ico).rightJustified(8, '0');
    const auto name = [&](const char *prefix, std::size_t barn) {
        return QString("%1_%2_%3.docx").arg(prefix, owner).arg(barns[barn]);
    };
    addRoof(farm, barns[1]);
    run();
    EXPECT_THAT(exported(), ElementsAre("FVE_" + owner + ".docx"));

    addRoof(farm, barns[0]);
    EXPECT_THAT(run(true).first, HasSubstr("Neplatná zpráva FVE_" + owner.toStdString() + ".docx je v koši."));
    EXPECT_THAT(exported(), UnorderedElementsAre(name("FVE", 0), name("FVE", 1)));

    const auto reject = [](Solar_Nem &record) { record.solar_check = record.solar_nevhodne = true; };
    addRoof(farm, barns[1], reject);
    run(true);
    EXPECT_THAT(exported(), UnorderedElementsAre(name("FVE", 0), name("FVEN", 1)));

    // What can't be replaced stays.
    addRoof(farm, barns[0], [&](Solar_Nem &record) {
        reject(record);
        record.Ruian_s = 1;
    });
    run(true);
    EXPECT_THAT(exported(), UnorderedElementsAre(name("FVE", 0), name("FVEN", 1)));
}

TEST_F(FveReports, FormerReportsStayWhereTheyMayBeNeeded)
{
    const OwnTrash trash(sample.place.filePath("home"));
    g_Posudek.metodika->Solar.file_item = {9}; // all buildings share the name
    addRoof(farm, barns[0]);
    addRoof(farm, barns[1]);
    const QString shared = g_Posudek.folders.exports + "/FVE.docx";
    for (const QString name : {"FVE.docx", "FVE.pdf"}) {
        const QString edited = g_Posudek.folders.exports + '/' + name;
        ASSERT_TRUE(QFile::copy(programData("Sablony/_prazdny.docx"), edited)); // saved by another program
        EXPECT_THAT(run(true).first, HasSubstr("Neplatná zpráva " + name.toStdString() + " může mít podpis"));
        EXPECT_THAT(exported(), SizeIs(3));
        ASSERT_TRUE(QFile::remove(edited));
    }

    // It may be the only one of a building that isn't valued any more.
    ASSERT_TRUE(QFile::rename(g_Posudek.folders.exports + QString("/FVE_%1.docx").arg(barns[1]), shared));
    const auto isValued = [&](bool valued) {
        for (KN_Stavba_Ex &building : farm.Stavby)
            if (building.IdKN == barns[1])
                building.inSubject = valued;
        for (KN_Parcela_Ex &parcel : farm.Parcely)
            if (parcel.SOUCASTI_STAVBA.IdKN == barns[1])
                parcel.inSubject = valued;
    };
    isValued(false);
    run(true);
    EXPECT_THAT(exported(), SizeIs(2));
    isValued(true);
    run(true);
    EXPECT_THAT(exported(), testing::AllOf(SizeIs(2), testing::Not(testing::Contains("FVE.docx"))));
}

TEST_F(FveReports, AnEditedWordDocumentThatLacksItsPdfIsKept)
{
    g_Posudek.metodika->Solar.report_format = 2;
    addRoof(farm, barns[1]);
    const QString report = g_Posudek.folders.exports + '/' + nameOf(1);
    const QByteArray edited = bytesOf(programData("Sablony/_prazdny.docx"));
    ASSERT_TRUE(writeFileSafely(report, edited));
    EXPECT_EQ(run(true).second, "   Zpracováno 1,  Bez soláru 5");
    EXPECT_THAT(exported(), ElementsAre(nameOf(1), nameOf(1).replace("docx", "pdf")));
    EXPECT_EQ(bytesOf(report), edited);

    // A signed PDF whose settings ask for a Word document, too, since then.
    const QString pdf = QString(report).replace("docx", "pdf");
    QFile::remove(report);
    fileWith(pdf, "signed");
    EXPECT_THAT(run(true).first, HasSubstr("zůstává " + ExtractFileName(pdf).toStdString()));
    EXPECT_EQ(bytesOf(pdf), "signed");
}

TEST_F(FveReports, WhatCantBeWrittenIsAnErrorInTheLog)
{
    addRoof(farm, barns[0]);
    QDir().mkpath(g_Posudek.folders.exports + '/' + nameOf(0) + "/in the way");
    EXPECT_THAT(run().first, AllOf(HasSubstr("Nelze vytvořit soubor"), HasSubstr("   Error\r\n")));

    addRoof(farm, barns[0], [](Solar_Nem &record) {
        record.Stavba_MPoly.clear();
        record.Strechy.clear();
        record.Panely.clear();
    });
    EXPECT_THAT(run().first, HasSubstr(" Vadná mapová data - nelze zobrazit\r\n   Error\r\n"));
}

TEST_F(FveReports, StoppingEndsTheWaitForMapsAndLeavesNoHalfOfAReport)
{
    for (const quint64 barn : barns)
        addRoof(farm, barn);
    tiles.behave(TileServer::Slow, "ORTOFOTO");
    Progress2 job;
    std::thread batch([&] { writeFveReports(g_Posudek, false, job); });
    while (tiles.paths("ORTOFOTO").isEmpty())
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    const QDeadlineTimer patience(tilePatience / 2);
    job.abort();
    batch.join();
    EXPECT_FALSE(patience.hasExpired());
    tiles.behave(TileServer::Good);
    EXPECT_THAT(job.log().toStdString(), testing::EndsWith("   Zpracováno 0"));
    EXPECT_THAT(exported(), IsEmpty());
    EXPECT_THAT(QDir(g_Posudek.folders.work).entryList({"FVE*"}), IsEmpty());
}
