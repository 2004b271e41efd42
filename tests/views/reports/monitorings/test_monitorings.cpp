#include "datacard/card.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "support/sample_valuation.h"
#include "support/test_desktop.h"
#include "support/test_files.h"
#include "support/tile_server.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/valuationlist.h"
#include "valuation/prices.h"
#include "valuation/useridentity.h"
#include "views/reports/monitorings.h"

#include <QDir>
#include <QProcess>

#include <gmock/gmock.h>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

static std::string textOfPdf(const QString &path)
{
    QProcess reader;
    reader.start("pdftotext", {"-layout", path, "-"});
    reader.waitForFinished(-1);
    return QString::fromUtf8(reader.readAllStandardOutput()).simplified().toStdString();
}

TEST(Monitorings, EachValuationThatCanBeOpenedGivesAPdfAndTheOthersAreNamed)
{
    const TileServer server;
    TestDesktop desktop;
    SampleValuation sample(SampleValuation::House);
    ASSERT_TRUE(g_Posudek.Save());
    const PosudekHead house = *g_Posudek.head;
    PosudekHead locked = house, lost = house, unpriced = house;
    unpriced.nazev = "Bez cen";
    g_Posudek.Close();
    ASSERT_TRUE(copyValuation(house, "OCENENI", unpriced, "OCENENI"));
    ASSERT_TRUE(g_Posudek.Open(house, "OCENENI"));
    *g_Posudek.ceny = {.ObvyklaCena = 5'400'000, .VecnaOpotrebeni = 25, .changed = true};
    auto &card = sample.card<DKartaStavba>();
    card.CenyRekap.Cena = 1'230'000; // as an earlier version calculated it
    card.changed = true;
    ASSERT_TRUE(g_Posudek.Save());
    g_Posudek.Close();
    locked.nazev = "Zamčené";
    lost.nazev = "Ztracené";
    ASSERT_TRUE(copyValuation(house, "OCENENI", locked, "OCENENI"));
    writeFileSafely(valuationFolder(locked, "OCENENI") + "/lock.txt", "KANCELAR\\novak");
    const QDir folder(folders().temp + "/MONITOR");
    folder.mkpath(".");
    writeFileSafely(folder.filePath("Monitor_" + valuationFolderName(locked) + ".pdf"), "of last year");

    sample.user.willAnswer({user::Answer::Yes, user::Answer::No, user::Answer::Yes, user::Answer::Yes});
    writeAllMonitorings({locked, lost, house, unpriced}, "OCENENI");
    EXPECT_THAT(sample.user.heard.last().toStdString(), HasSubstr("může mít podpis"));
    EXPECT_EQ(folder.entryList(QDir::Files).size(), 1);
    writeAllMonitorings({locked, lost, house, unpriced}, "OCENENI");

    EXPECT_THAT(sample.user.heard.last().toStdString(),
                AllOf(HasSubstr("Zamčené – uzamčeno"), HasSubstr("Ztracené – nelze otevřít"),
                      HasSubstr("Bez cen – Nevyplněno: cenové údaje monitoringu\r\n"), Not(HasSubstr("Jeníkov –")),
                      HasSubstr("č.p. 212:  1 230 000 → ")));
    const QString name = "Monitor_" + valuationFolderName(house) + ".pdf";
    const QString nameOfUnpriced = "Monitor_" + valuationFolderName(unpriced) + ".pdf";
    EXPECT_THAT(folder.entryList(QDir::Files), testing::UnorderedElementsAre(name, nameOfUnpriced));
    EXPECT_THAT(textOfPdf(folder.filePath(nameOfUnpriced)), HasSubstr("Obvyklá cena …………"));
    EXPECT_THAT(textOfPdf(folder.filePath(name)),
                AllOf(HasSubstr("148-12/2026"), HasSubstr("Obvyklá cena 5 400 000 Kč"), HasSubstr("Opotřebení 25 %"),
                      HasSubstr("419/2 zahrada"), HasSubstr("Ortofoto – LV 212"), Not(HasSubstr("Kupní cena")),
                      Not(HasSubstr("není k dispozici"))));
    EXPECT_EQ(desktop.opened, QStringList(folder.path()));
    EXPECT_THAT(sample.user.heard.last().toStdString(), Not(HasSubstr("zpracovatele")));

    // A colleague writes them.
    g_UserIdentity.jmeno = "Jan";
    g_UserIdentity.prijmeni = "Novák";
    sample.user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    writeAllMonitorings({house}, "OCENENI");
    EXPECT_THAT(sample.user.heard.last().toStdString(),
                HasSubstr("dosud Ing. Květoslava Měřičková, nyní Ing. Jan Novák"));

    // The bank gets nothing that lacks a sheet.
    const QString root = valuationFolder(house, "OCENENI");
    const QByteArray before = bytesOf(root + "/EXPORT/Monitor.pdf");
    ASSERT_TRUE(writeFileSafely(root + "/LV/" + fileNames(root + "/LV", "*.xml").value(0), "<Vypis"));
    sample.user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    writeAllMonitorings({house}, "OCENENI");
    EXPECT_THAT(sample.user.heard.last().toStdString(),
                AllOf(HasSubstr("nevypsáno, nelze načíst"), HasSubstr("SELHALO načtení LV")));
    EXPECT_EQ(bytesOf(root + "/EXPORT/Monitor.pdf"), before);
    EXPECT_FALSE(FileExists(folder.filePath(name)));
    EXPECT_TRUE(IsPosudekLocked(locked, "OCENENI") && !IsPosudekLocked(house, "OCENENI") && !g_Posudek.isOpen());
}
