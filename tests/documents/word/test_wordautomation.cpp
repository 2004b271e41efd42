#include "foundation/files.h"
#include "foundation/folders.h"
#include "platform/documentlock.h"
#include "platform/platform.h"
#include "support/test_program.h"
#include "support/test_user.h"
#include "support/word_sample.h"
#include "uncalled/wordcursor.h"

#include <QDesktopServices>
#include <QFile>
#include <QFileInfo>
#include <QProcess>
#include <QUrl>

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {
class Desktop : public QObject {
    Q_OBJECT
public:
    Desktop() { QDesktopServices::setUrlHandler("file", this, "open"); }
    ~Desktop() override { QDesktopServices::unsetUrlHandler("file"); }
    QStringList opened;
public slots:
    void open(const QUrl &url) { opened += url.fileName(); }
};
} // namespace

TEST(WordAutomation, AReportIsWrittenByItsSectionWriters)
{
    Sample sample;
    TestUser user;
    Desktop desktop;
    WordCursor report;
    EXPECT_EQ(report.TypeText("nikam"), 1);
    EXPECT_EQ(report.NextCells(3), 0);
    QFile::copy(Sample::programTemplate("Sablona.docx"), sample.path("sablona.docx"));
    QFile::setPermissions(sample.path("sablona.docx"), QFile::ReadOwner); // nobody shall change it
    sample.document("Posudek.docx", {"dřívější"});
    ASSERT_EQ(report.CreateFromTemplate(sample.path("sablona.docx"), sample.path(""), "Posudek.docx", true), 0);
    EXPECT_THAT(Sample::lines(report.outputPath), ElementsAre("dřívější"));

    WordCursor section;
    section.ShareDocument(report);
    EXPECT_EQ(section.AppendFile(sample.path("neni.docx"), true), 1);
    EXPECT_EQ(section.AppendFile(sample.document("cast.docx", {"Nadpis3:", "| Komunikace | "}), true), 0);
    section.TypeText("Přístup");
    section.GoToNextTable();
    section.NextCells(1);
    section.TypeText("zpevněná");
    EXPECT_THROW(section.SetStyle("Neznámý"), WordError);
    EXPECT_LT(section.SetContentControlText("neznámý", ""), 0);
    EXPECT_EQ(report.FinishDocument(), 0);
    EXPECT_EQ(section.TypeText("pozdě"), 1);
    EXPECT_THAT(desktop.opened, ElementsAre("Posudek.docx"));
    EXPECT_TRUE(QFile::permissions(report.outputPath) & QFile::WriteOwner);
    EXPECT_THAT(Sample::lines(report.outputPath).mid(0, 2), ElementsAre("Nadpis3:Přístup", "|Komunikace|zpevněná"));
    EXPECT_THAT(user.heard, ElementsAre());
}

TEST(WordAutomation, AnOwnTemplateIsFoundHoweverItsNameIsWritten)
{
    const Sample sample;
    const Folders before = std::exchange(folders(), {.user = QFileInfo(sample.path("x")).path()});
    EXPECT_EQ(QFileInfo(reportTemplate()).fileName(), "Sablona.docx");
    const QString own = sample.document("sablona.docx", {"a"});
    EXPECT_EQ(reportTemplate(), own);
    folders() = before;
}

TEST(WordAutomation, WhatIsInTheWayIsSaid)
{
    Sample sample;
    TestUser user;
    WordAutomation word;
    EXPECT_EQ(word.CreateFromTemplate(sample.path("neni.docx"), sample.path(""), "a.docx", false), -1);
    QFile lock(sample.path(".~lock.a.docx#")); // somebody has the document open
    ASSERT_TRUE(lock.open(QIODevice::WriteOnly));
    EXPECT_EQ(word.CreateFromTemplate(Sample::programTemplate("Sablona.docx"), sample.path(""), "a.docx", false), -1);
    EXPECT_EQ(user.heard.size(), 2);
    EXPECT_FALSE(QFileInfo::exists(sample.path("a.docx")));

    std::vector<WordAutomation> writers(5);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(writers[i].StartWord(false), 0);
    EXPECT_EQ(writers[4].StartWord(false), 1);
    EXPECT_EQ(writers[0].ReleaseWord(), 0);
    EXPECT_EQ(writers[0].ReleaseWord(), 1);
    EXPECT_EQ(writers[4].StartWord(false), 0);
}

TEST(WordAutomation, OnlyALockThatLibreOfficeLeftHereIsPassedOver)
{
    Sample sample;
    TestUser user;
    const platform::ComputerInfo here = platform::computerInfo();
    const auto isFree = [&](const QString &account, const QString &computer) {
        const QString lock = "Malá\\, Jana," + account + ',' + computer + ",27.12.2026 09:10,file:///home/jana/lo;";
        EXPECT_TRUE(writeFileSafely(sample.path(".~lock.a.docx#"), lock.toUtf8()));
        return CheckOutputFileWritable(sample.path("a.docx")) == 0;
    };
    EXPECT_FALSE(isFree("jana", here.computer));
    EXPECT_FALSE(isFree(here.user, "jinde"));
    ASSERT_EQ(user.heard.size(), 2);
    EXPECT_TRUE(user.heard[1].contains("Malá, Jana, počítač jinde, 27.12.2026 09:10"));
    EXPECT_TRUE(user.heard[1].contains(".~lock.a.docx#"));

    if (platform::isOfficeRunning())
        GTEST_SKIP() << "close LibreOffice first";
    EXPECT_TRUE(isFree(here.user, here.computer));
    EXPECT_TRUE(isFree(here.user, here.computer + ".office.example"));
    const QString office = sample.path("soffice.bin"); // any program of that name
    ASSERT_TRUE(QFile::copy("/bin/sleep", office));
    QProcess running;
    running.start(office, {"60"});
    ASSERT_TRUE(running.waitForStarted());
    EXPECT_FALSE(isFree(here.user, here.computer));
    running.kill();
    running.waitForFinished();
}

TEST(WordAutomation, WithoutLibreOfficeTheDocumentIsWrittenAndTheUserKnows)
{
    Sample sample;
    TestUser user;
    const TestProgram elsewhere(sample.path("")); // the layout's helper isn't here
    WordCursor word;
    ASSERT_EQ(word.CreateFromTemplate(Sample::programTemplate("Sablona.docx"), sample.path(""), "a.docx", false), 0);
    ASSERT_EQ(word.AppendFile(Sample::programTemplate("_Obsah.docx"), false), 0);
    EXPECT_LT(word.UpdateTablesOfContents(), 0);
    EXPECT_EQ(word.ExportPdf(sample.path("a.pdf")), 1);
    EXPECT_EQ(word.FinishDocument(), 0);
    EXPECT_EQ(user.heard.size(), 1);
    Package package;
    ASSERT_TRUE(package.load(sample.path("a.docx")));
    EXPECT_TRUE(package.read("word/document.xml").contains("w:dirty=\"1\"")); // Word fills the contents in
}

#include "test_wordautomation.moc"
