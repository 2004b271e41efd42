#include "documents/package/package.h"
#include "documents/word/worddocument.h"
#include "foundation/files.h"
#include "reports/whole/posudekwriter.h"
#include "support/qt_print.h"
#include "support/sample_valuation.h"
#include "support/test_desktop.h"
#include "support/test_files.h"
#include "views/reports/exportjob.h"
#include "views/valuation/controls.h"

#include <QCheckBox>

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

enum Control { Write = 1, Back = 2, ShowWord = 1190, SheetOwners = 102, AllSheetOwners = 104 };

// As a word processor leaves a document that it has saved.
QByteArray saveElsewhere(const QString &path)
{
    Package document;
    EXPECT_TRUE(document.load(path));
    document.editXml("docProps/app.xml").child("Application").text() = "Textař 3";
    return bytesOf(fileWith(path, document.toBytes()));
}

} // namespace

TEST(WordExport, OptionsAreKeptAlsoWhenNothingIsWrittenAndTheReportOpensOnce)
{
    SampleValuation sample(SampleValuation::Empty);
    TestDesktop desktop;
    inNextDialog([](QWidget &dialog) {
        press(dialog, SheetOwners);
        EXPECT_FALSE(control<QAbstractButton>(dialog, AllSheetOwners)->isEnabled());
        press(dialog, Back);
    });
    EXPECT_EQ(WordExportJob().Run(true, true), Progress2::Aborted);
    EXPECT_FALSE(g_Posudek.metodika.SetupPrintPosudek.LV_VLASTNIK);
    EXPECT_FALSE(FileExists(reportPath(g_Posudek)));

    for (const bool shown : {true, false}) {
        inNextDialog([](QWidget &dialog) {
            press(dialog, ShowWord);
            press(dialog, Write);
        });
        EXPECT_EQ(WordExportJob().Run(true, true), Progress2::Done);
        EXPECT_EQ(g_Posudek.metodika.showWord, shown);
        EXPECT_THAT(std::exchange(desktop.opened, {}), ElementsAre(reportPath(g_Posudek)));
    }

    // Somebody has it open now.
    ASSERT_TRUE(writeFileSafely(g_Posudek.folders.exports + "/.~lock.Posudek.docx#", "x"));
    EXPECT_EQ(WordExportJob().Run(false, true), Progress2::NotStarted);
    EXPECT_THAT(desktop.opened, ElementsAre());
}

TEST(WordExport, AnOpinionNeedsItsClauseButItsCheckPrintDoesNot)
{
    SampleValuation sample(SampleValuation::Empty, SampleValuation::ExpertOpinion);
    TestDesktop desktop;
    EXPECT_NE(WordExportJob().CheckOutputs(), 0);
    EXPECT_TRUE(sample.user.heard.join(' ').contains("Není zadána Znalecká doložka"));

    g_Posudek.zaver.komentar = "Dům stojí u lesa.";
    sample.user.willAnswer({user::Answer::Yes});
    printConclusionCheck();
    ASSERT_THAT(desktop.opened, ElementsAre(g_Posudek.folders.work + "/Zaver.docx"));
    const QString text = WordDocument(desktop.opened.first()).plainText();
    EXPECT_TRUE(text.contains("Dům stojí u lesa.") && text.contains("Znalecká doložka") && !text.contains("Souhrn"));
}

TEST(WordExport, WhatWasChangedByHandIsReplacedOnlyOnDemand)
{
    SampleValuation sample(SampleValuation::Empty);
    const auto write = [] { return WordExportJob().Run(false, false); };
    EXPECT_EQ(write(), Progress2::Done);
    EXPECT_EQ(write(), Progress2::Done);
    EXPECT_THAT(sample.user.heard, ElementsAre());

    const QByteArray changed = saveElsewhere(reportPath(g_Posudek));
    sample.user.willAnswer({user::Answer::No, user::Answer::Yes});
    EXPECT_EQ(write(), Progress2::Aborted);
    EXPECT_EQ(bytesOf(reportPath(g_Posudek)), changed);
    EXPECT_EQ(write(), Progress2::Done);
    EXPECT_NE(bytesOf(reportPath(g_Posudek)), changed);
    EXPECT_EQ(sample.user.heard.size(), 2);
}
