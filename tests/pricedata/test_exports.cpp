#include "foundation/files.h"
#include "pricedata/exports.h"
#include "pricedata/loaded.h"
#include "sales.h"
#include "support/price_samples.h"
#include "support/test_program.h"
#include "support/test_user.h"

#include <QProcess>

#include <gmock/gmock.h>

using testing::ElementsAre;

class PriceExports : public testing::Test {
protected:
    // The rows as openpyxl, a reader of its own, finds them: texts are quoted.
    QStringList rows() const
    {
        QProcess reader;
        reader.start(
            "/usr/bin/python3",
            {"-X", "utf8", "-c",
             "import openpyxl, sys\n"
             "def shown(cell): return '' if cell is None else repr(cell) if isinstance(cell, str) else f'{cell:.15g}'\n"
             "for row in openpyxl.load_workbook(sys.argv[1]).worksheets[0].values:\n"
             "    print('|'.join(map(shown, row)))",
             path});
        reader.waitForFinished(-1);
        EXPECT_EQ(reader.exitCode(), 0) << reader.readAllStandardError().constData();
        return QString::fromUtf8(reader.readAllStandardOutput()).trimmed().split('\n');
    }

    TestProgram program;
    PriceFolders place;
    const QString path = place.root.filePath("export.xlsx");
    QString error;
};

TEST_F(PriceExports, BareLandHasARowForEachShownSaleWithACertainPrice)
{
    KN_CenoveUdaje sales{{sale({parcel(2, 300), parcel(2, 100)}, 12'345'678), sale({parcel(2), parcel(2, 80)}, 500),
                          sale({parcel(2, 10)}, 900, "EUR"), sale({parcel(2, 10)}), sale({parcel(2, 10)}),
                          sale({builtParcel(BuildingUse::FamilyHouse, 100)})}};
    sales.records[4].DalsiCeny = {{900, "CZK"}};
    ASSERT_TRUE(ExportLandPrices(sales, std::array{1u, 2u, 0u, 4u, 5u}, 2, path, &error)) << qPrintable(error);
    const QStringList written = rows();
    EXPECT_EQ(written[0].section('|', 1, 1), "'orná půda'");
    EXPECT_THAT(written.mid(4),
                ElementsAre("'Prachatice  [732630]'|'V-12/2024-306'|'05.03.2024'|2|500||",
                            "'Prachatice  [732630]'|'V-12/2024-306'|'05.03.2024'|2|12345678|400|30864.195"));
}

TEST_F(PriceExports, UnitsHaveARowForEachPurchaseOfOne)
{
    Property flat = unit(UnitUse::Flat), inHouse = unit(UnitUse::Garage, 12, 99),
             outside = unit(UnitUse::Garage, 1, 40);
    flat.text = inHouse.text = "č.p. 280";
    outside.text = "bez čp/če";
    flat.popis = "=1+1";
    flat.DEF_X = 1'558'472.87;
    flat.DEF_Y = 6'274'861.39;
    flat.Ulice = "Husova";
    flat.CisloDomovni = 280;
    flat.CisloOrientacni = 5;
    flat.CisloOrientacniPismeno = "a";
    flat.ZpusobVyuzitiKod = BuildingUse::BlockOfFlats;
    flat.Dokonceni = {1, 6, 1985};
    flat.PocetBytu = 12;
    flat.ZastavenaPlocha = 310;
    flat.PocetPodlazi = 4;
    flat.PodlahovaPlocha = 1100;
    flat.ObestavenyProstor = 4200;
    flat.DruhKonstrukceKod = 2;
    KN_CenoveUdaje sales{{sale({parcel(14), inHouse, flat, outside, unit(UnitUse::OtherRoom, 3, 7)}),
                          sale({parcel(14), outside}, 300'000), sale({flat, flat}), sale({flat}, 200'000, "EUR"),
                          sale({builtParcel(BuildingUse::FamilyHouse)}), sale({flat})}};
    sales.records[5].listinaTyp = "Smlouva kupní, o zřízení věcného břemene";
    sales.records[5].Classify();

    ASSERT_TRUE(ExportUnits(sales, std::array{0u, 1u, 2u, 3u, 4u, 5u}, path, &error)) << qPrintable(error);
    EXPECT_THAT(
        rows().mid(2),
        ElementsAre("4|732630|'Prachatice'|'5.3.2024'|'V-12/2024-306'|5800000|80000|1|7250|184317|'7250/184317'|72.5|"
                    "'Husova'|'280/5a'|6|'bytový dům'|'1.6.1985'|12|310|4|1100|4200|2|'Kámen'|2|1|'12/99 ,1/40'||1|1|"
                    "'3/7'||1|'POINT(13.99999999 48.999999976)'|'č.p. 280'|'=1+1'",
                    "18|732630|'Prachatice'|'5.3.2024'|'V-12/2024-306'|300000|||1|40|'1/40'|||'bez čp/če'|||||||||||1||"
                    "'1/40'||||||1||'bez čp/če'|"));
}

TEST_F(PriceExports, TellWhereTheWorkbookIsOrWhyThereIsNone)
{
    const QByteArray home = qgetenv("HOME"), config = qgetenv("XDG_CONFIG_HOME");
    const auto restore = qScopeGuard([&] { qputenv("HOME", home), qputenv("XDG_CONFIG_HOME", config); });
    qputenv("HOME", place.root.path().toUtf8());
    qputenv("XDG_CONFIG_HOME", place.root.path().toUtf8());
    setLoadedPriceData(inventedSales({prachatice, 2024, 1, 12}, 10));
    TestUser user;
    EXPECT_EQ(OnExportUnits(), "");

    user.willAnswer({user::Answer::Yes});
    const QString written = OnExportUnits();
    EXPECT_TRUE(matchesPattern(written, place.root.path() + "/*/CU_Byty_*.xlsx")) << qPrintable(written);
    EXPECT_TRUE(FileExists(written));
    EXPECT_EQ(user.heard.last(), "Export uložen do souboru\r\n\r\n" + written + ".");

    const TestProgram other(place.root.path());
    user.willAnswer({user::Answer::Yes});
    EXPECT_EQ(OnExportLandPrices(2), "");
    EXPECT_TRUE(user.heard.last().contains("CU_Parcely.xlsx"));
}
