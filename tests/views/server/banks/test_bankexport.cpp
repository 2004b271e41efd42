#include "foundation/files.h"
#include "foundation/zip.h"
#include "support/matchers.h"
#include "support/sample_valuation.h"
#include "support/test_desktop.h"
#include "support/tile_server.h"
#include "views/server/bankexportdialog.h"
#include "views/valuation/controls.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

enum Control { Back = 2, Export = 1002, Subject = 1202, Findings = 1374 };

class BankExport : public testing::Test {
protected:
    BankExport()
    {
        sample.addSheet("house_with_garden.xml");
        g_Posudek.ensureMainNem();
        constexpr quint32 noMaps = 2; // to be quick
        g_Posudek.metodika.SetupPrintPosudek.LV_MAP = g_Posudek.metodika.SetupPrintPosudek.NEM_MAP = noMaps;
        g_BankyCfg.CS.ID = "47/11";
        g_Posudek.head.rok = 2026;
        g_Posudek.head.cislo1 = 12;
        for (DKartaStavba &card : g_DKarty.current<DKartaStavba>())
            card.PENB.VyhlaskaKod = DKarta_PENB::noCertificate;
    }
    ~BankExport() override { g_BankyCfg = {}; }

    // What the user is told.
    QStringList exportData()
    {
        Export_CS_Dlg dialog;
        control<QAbstractButton>(dialog, Export)->click();
        return std::exchange(sample.user.heard, {});
    }

    SampleValuation sample{SampleValuation::Empty};
    const TileServer tiles;
    TestDesktop desktop;
    const QString archive = g_Posudek.folders.exports + "/ZP_47_11@2026_12.zip";
};

} // namespace

TEST_F(BankExport, PacksTheDocumentAndTheReportUnderOneName)
{
    EXPECT_THAT(exportData(), ElementsAre(mentions("Export byl dokončen.")));
    ZipReader packed;
    ASSERT_TRUE(packed.load(archive));
    EXPECT_THAT(packed.names(), ElementsAre("ZP_47_11@2026_12.xml", "ZP_47_11@2026_12.pdf"));
    EXPECT_TRUE(packed.read(0)->contains("<Odhad"));
    EXPECT_TRUE(packed.read(1)->startsWith("%PDF"));
    EXPECT_THAT(desktop.opened, ElementsAre(g_Posudek.folders.exports));
}

TEST_F(BankExport, MakesNoArchiveOfWhatIsNotWhole)
{
    g_Posudek.sheets->list.HLAVNI_ID = 0;
    EXPECT_THAT(exportData(), ElementsAre(mentions("nemá hlavní nemovitost")));

    g_BankyCfg.CS.ID = "  ";
    EXPECT_THAT(exportData(), ElementsAre(mentions("Chybí identifikátor")));
    g_BankyCfg.CS.ID = "47/11";
    g_Posudek.ensureMainNem();
    const QString lock = g_Posudek.folders.exports + "/.~lock.Posudek.docx#";
    ASSERT_TRUE(writeFileSafely(lock, "x"));
    EXPECT_EQ(exportData().size(), 1);
    QFile::remove(lock);

    sample.setPhotos("Uvod", {"Dům"});
    for (const QString &photo : fileNames(g_Posudek.folders.foto, "*.jpg"))
        ASSERT_TRUE(writeFileSafely(g_Posudek.folders.foto + '/' + photo, "no picture"));
    EXPECT_THAT(exportData(), ElementsAre(mentions("Export byl zastaven.")));
    EXPECT_FALSE(FileExists(archive));
    EXPECT_THAT(desktop.opened, IsEmpty());
}

TEST_F(BankExport, WaitsForCompleteDataAndKeepsTheChosenSubject)
{
    sample.card<DKartaStavba>().PENB.VyhlaskaKod = 0;
    Export_CS_Dlg dialog;
    EXPECT_FALSE(control<QAbstractButton>(dialog, Export)->isEnabled());
    choose(dialog, Subject, "Pozemky ostatní  - zemědělské");
    control<QAbstractButton>(dialog, Back)->click();
    g_Posudek.bankaCS = {};
    loadOwnFile(g_Posudek.bankaCS, g_Posudek.folders.root + "/Banka_CS.xml");
    EXPECT_EQ(g_Posudek.bankaCS.PredmetKod, 161u);
    EXPECT_EQ(*g_Posudek.bankaCS.PredmetText, "Pozemky ostatní  - zemědělské");
}
