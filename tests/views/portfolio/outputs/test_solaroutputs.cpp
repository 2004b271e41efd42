#include "documents/package/lastwriter.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "inspector/selection.h"
#include "portfolio/solar/current.h"
#include "support/full_disk.h"
#include "support/sample_roofs.h"
#include "support/sample_valuation.h"
#include "support/test_desktop.h"
#include "support/tile_server.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/portfolio/solaroutputs.h"

#include <QDir>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// A house with a garden, which is part of its parcel.
class SolarCommands : public testing::Test {
protected:
    ~SolarCommands() override
    {
        g_Selected.Reset();
        g_SolarNem = {};
    }

    // What the command opened and what it told, after its question was agreed to.
    std::pair<QStringList, std::string> run(const std::function<void()> &command)
    {
        sample.user.heard.clear();
        desktop.opened.clear();
        sample.user.willAnswer({user::Answer::Yes});
        command();
        return {desktop.opened, sample.user.heard.last().toStdString()};
    }
    QString exported(const QString &name) const { return g_Posudek.folders.exports + '/' + name; }

    const TileServer tiles;
    TestDesktop desktop;
    SampleValuation sample{SampleValuation::House};
    LV_Item &sheet = sample.sheet();
    KN_Parcela_Ex &parcel = *std::ranges::find_if(sheet.Parcely, &KN_Parcela_Ex::hasBuildingPart);
    const quint64 house = parcel.SOUCASTI_STAVBA.IdKN;
};

} // namespace

TEST_F(SolarCommands, TheSelectedBuildingGetsAReportWithWhatIsOnTheSolarView)
{
    const auto nothing = QStringList();
    EXPECT_EQ(run(writeSelectedFveReport), std::pair(nothing, std::string("Není vybraná stavba !")));
    g_Selected.select(sheet.key());
    EXPECT_EQ(run(writeSelectedFveReport), std::pair(nothing, std::string("Není vybraná stavba !")));
    g_Selected.select(sheet.key(&parcel));
    EXPECT_EQ(run(writeSelectedFveReport), std::pair(nothing, std::string("Vybraná nemovitost nemá solár !")));

    addRoof(sheet, house);
    ASSERT_EQ(LoadSolarNem(g_Posudek.folders.solar, house, g_SolarNem), FileOk);
    g_SolarNem.solar_check = g_SolarNem.solar_nevhodne = g_SolarNem.changed = true;
    const QString report = exported(QString("FVEN_%1.pdf").arg(house)); // N for a roof that was rejected
    EXPECT_THAT(run(writeSelectedFveReport).first, ElementsAre(report));
    EXPECT_TRUE(FileExists(report));

    // One that can't be replaced isn't opened as if it were new.
    QFile::remove(report);
    QDir().mkpath(report + "/in the way");
    const auto [opened, told] = run(writeSelectedFveReport);
    EXPECT_THAT(opened, IsEmpty());
    EXPECT_THAT(told, StartsWith("Zpráva nebyla vypsána."));

    // A folder that takes no files is told once, before the first report.
    {
        const FullDisk full;
        const auto [opened, told] = run([] { writeAllFveReports(FveReports::All); });
        EXPECT_THAT(opened, IsEmpty());
        EXPECT_THAT(told, StartsWith("Do adresáře nelze zapisovat"));
    }

    // What can't be saved can't be reported either.
    QFile::remove(g_SolarNem.path);
    QDir().mkpath(g_SolarNem.path + "/in the way");
    g_SolarNem.changed = true;
    EXPECT_THAT(run([] { writeAllFveReports(FveReports::All); }).first, IsEmpty());
}

TEST_F(SolarCommands, ABatchAsksBeforeItReplacesEditedOrSignedReports)
{
    addRoof(sheet, house);
    CreateFolderPath(g_Posudek.folders.exports);
    const auto replaces = [&](const QString &report, user::Answer answer) {
        sample.user.willAnswer({user::Answer::Yes, answer});
        writeAllFveReports(FveReports::All);
        EXPECT_THAT(sample.user.heard.last().toStdString(), HasSubstr("Nahradit"));
        return !isSavedByAnotherProgram(report);
    };
    for (const auto &[format, ending] : {std::pair(1, ".docx"), {0, ".pdf"}}) {
        g_Posudek.metodika->Solar.report_format = format;
        const QString report = exported(QString("FVE_%1").arg(house) + ending);
        ASSERT_TRUE(QFile::copy(programData("Sablony/_prazdny.docx"), report)); // saved by another program
        for (const auto answer : {user::Answer::Cancel, user::Answer::No}) {
            desktop.opened.clear();
            EXPECT_FALSE(replaces(report, answer));
            EXPECT_EQ(desktop.opened.size(), answer == user::Answer::No); // the folder with the others
        }
        EXPECT_TRUE(replaces(report, user::Answer::Yes));
    }
}

TEST_F(SolarCommands, ListsAreOpenedOnceTheyAreWritten)
{
    addRoof(sheet, house);
    const QString book = exported("FVE.xlsx"), list = exported(valuationFolderName(*g_Posudek.head) + ".txt");
    EXPECT_THAT(run(writeFveWorkbook).first, ElementsAre(book));
    EXPECT_THAT(run(writeRuianList).first, ElementsAre(list));

    Solar_Nem record;
    ASSERT_EQ(LoadSolarNem(g_Posudek.folders.solar, house, record), FileOk);
    record.Ruian_s = 99; // which the register doesn't have
    record.changed = parcel.hasSolarData = true;
    ASSERT_TRUE(SaveSolarNem(record));
    EXPECT_THAT(run(writeFveWorkbook).second, HasSubstr(FormatNemText(&parcel).toStdString()));

    for (const QString &file : {book, list}) {
        QFile::remove(file);
        QDir().mkpath(file + "/in the way");
    }
    EXPECT_THAT(run(writeFveWorkbook).first, IsEmpty());
    EXPECT_THAT(run(writeRuianList).first, IsEmpty());
}
