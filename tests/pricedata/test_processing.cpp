#include "cadastre/territory/ruiancache.h"
#include "foundation/files.h"
#include "pricedata/completion.h"
#include "pricedata/loaded.h"
#include "pricedata/loading.h"
#include "pricedata/processing.h"
#include "pricedata/purchaseprices.h"
#include "sales.h"
#include "support/price_samples.h"
#include "support/ruian_world.h"
#include "support/sftp_server.h"
#include "support/test_files.h"
#include "support/test_user.h"

#include <QDir>
#include <QFile>

#include <gmock/gmock.h>

class PriceProcessing : public testing::Test {
protected:
    // The first ten parcels of each area have a house, numbered from 1.
    static constexpr RuianWorld world = {};
    static constexpr int areaOfHrebecna = hrebecna - RuianWorld::firstCode;

    static OfficeProperty officeParcel(quint32 KU, int number) { return {"PAR", KU * 1'000'000ULL + number, KU}; }
    static QString cached(const QString &name)
    {
        return folders().kn + "/CENY_ZP/CZ0412_Karlovy Vary/554979_Abertamy/" + name;
    }
    // The log, without the time that it took and what went wrong.
    QString process(Progress2::Result expected, const SFTPConfigFile &server = {})
    {
        Progress2 progress;
        processPriceArchives(progress, server);
        EXPECT_EQ(progress.result, expected) << qPrintable(progress.log());
        problems = progress.log().section("\r\nHOTOVO  (", 1).section("\r\n\r\n", 1);
        return progress.log().section("\r\nHOTOVO  (", 0, 0);
    }

    const std::vector<OfficeSale> fields = {
        {1, {2023, 4, 3}, "500000", {officeParcel(abertamy, 20)}},
        {2, {2024, 2, 3}, "700000", {officeParcel(abertamy, 21), officeParcel(hrebecna, 22)}}};
    PriceFolders place;
    TestUser user;
    QString problems; // the last lines of the log
};

TEST_F(PriceProcessing, TakesEachArchiveOnceWithTheServersDataOfAllItsTerritories)
{
    SftpServer server;
    const QString offered = server.root.filePath("RUIAN");
    CreateFolderPath(offered);
    world.writeIndex(offered);
    world.writeArea(offered, 0);
    const QString spring = writePriceArchive({abertamy, 2023, 3, 12}, fields);
    CreateFolderPath(folders().kn + "/CENY/kopie");
    QFile::copy(spring, folders().kn + "/CENY/kopie/ceny-[600016]_2023-03-12_[Abertamy] (1).ZIP");
    QFile::copy(spring, folders().kn + "/CENY/CENY-[600016]_2023-00-12.zip");
    QFile::copy(spring, folders().kn + "/CENY/CENY-[999]_2023-01-12.zip");
    writePriceArchive({abertamy, 2024, 1, 5}, fields);
    writePriceArchive({hrebecna, 2024, 1, 1}, {});

    SFTPConfigFile stranger = server.settings;
    stranger.SFTP_FINGERPRINT = "SHA256:another";
    EXPECT_TRUE(process(Progress2::DoneWithErrors, stranger).startsWith("NELZE SE PŘIPOJIT NA SFTP SERVER RUIAN !"));
    EXPECT_TRUE(CacheListing().ofTerritory(abertamy).empty());

    // The server lacks the second territory: only the archive that reaches into it has to wait.
    const QString partly = process(Progress2::DoneWithErrors, server.settings);
    EXPECT_TRUE(partly.contains("Selhalo stažení RUIAN dat ze serveru.\r\n      Archiv zůstává nezpracovaný."));
    EXPECT_EQ(problems, "Archivy, které se nepodařilo zpracovat:\r\n"
                        "    CENY-[600016]_2024-01-05_[Abertamy].zip\r\n\r\n"
                        "      Selhalo stažení RUIAN dat ze serveru.\r\n      Archiv zůstává nezpracovaný.\r\n");
    EXPECT_EQ(fileNames(cached(""), "*"),
              QStringList({"[600016]_2023-3-12_#1[Abertamy].xml", "[600024]_2024-1-1_#0[Hřebečná].xml"}));
    EXPECT_EQ(countedRecords(*placeOfTerritory(abertamy)->district), 1);

    world.writeArea(offered, areaOfHrebecna);
    EXPECT_EQ(process(Progress2::Done, server.settings),
              "Vyhledávám cenové údaje ...\r\nNalezeno 1 nových ZIP souborů (6 celkem)\r\n\r\n"
              "\r\nOkres:  Karlovy Vary\r\n"
              "\r\nCÚ:  CENY-[600016]_2024-01-05_[Abertamy].zip\r\n    Stahuji    600024 Hřebečná\r\n"
              "    Načítám 600016 Abertamy\r\n    Načítám 600024 Hřebečná\r\n    Zpracování CÚ\r\n");
    QString counts;
    ReadTextFile(folders().kn + "/CENY_ZP/CZ0412_Karlovy Vary/Count.txt", counts);
    EXPECT_EQ(counts, "2 2 3/2023-5/2024");

    KN_CenoveUdaje sales;
    ASSERT_TRUE(sales.LoadFile(cached("[600016]_2024-1-5_#1[Abertamy].xml")));
    ASSERT_EQ(sales.records.size(), 1);
    EXPECT_EQ(sales.records[0].VymeraCelkem, 2 * world.records(0).parcely[21].VYM);
    EXPECT_EQ(sales.records[0].Nemovitosti[1].Box, envelope(world.records(areaOfHrebecna).parcely[22].Poly));
    EXPECT_TRUE(process(Progress2::Done, server.settings).contains("Nalezeno 0 nových"));
}

TEST_F(PriceProcessing, MakesAnewWhatAnEarlierVersionCachedWithoutFurtherPrices)
{
    world.writeArea(folders().ruianCache, 0);
    OfficeSale twoDeeds = fields[0];
    twoDeeds.furtherDeeds = {"300000"};
    writePriceArchive({abertamy, 2023, 1, 12}, {twoDeeds});
    process(Progress2::Done);
    const QString present = cached("[600016]_2023-1-12_#1[Abertamy].xml");
    QByteArray bytes = bytesOf(present);
    bytes.replace("DalsiCeny", "Unknown");
    writeFileSafely(cached("[600016]_2023-1-12_#2[Abertamy].xml"), bytes);
    QFile::remove(present);

    g_PriceDataSelection.territories = {abertamy};
    g_PriceDataSelection.years = {2023};
    const auto shownPrice = [&] {
        user.willAnswer({user::Answer::Yes});
        OnLoadPriceData(g_PriceDataSelection);
        return g_CenoveUdaje.records.at(0).priceText();
    };
    EXPECT_EQ(shownPrice(), "500 000");
    EXPECT_TRUE(user.heard.last().contains("starší verze") && user.heard.last().contains("Znovu zpracujte"));
    ASSERT_TRUE(QDir().rename(folders().kn + "/CENY", folders().kn + "/away"));
    shownPrice();
    EXPECT_TRUE(user.heard.last().contains("starší verze") && !user.heard.last().contains("pracujte"));
    ASSERT_TRUE(QDir().rename(folders().kn + "/away", folders().kn + "/CENY"));
    const QString withoutArchive = cached("[600016]_2023-1-6_#2[Abertamy].xml");
    writeFileSafely(withoutArchive, bytes);
    shownPrice();
    EXPECT_TRUE(user.heard.last().contains("Znovu zpracujte") && user.heard.last().endsWith("beze změny: 1"));
    QFile::remove(withoutArchive);

    EXPECT_TRUE(process(Progress2::Done).contains("Nalezeno 1 nových"));
    EXPECT_EQ(fileNames(cached(""), "*"), QStringList{"[600016]_2023-1-12_#1[Abertamy].xml"});
    EXPECT_EQ(shownPrice(), "500 000; 300 000");
    EXPECT_FALSE(user.heard.last().contains("starší verze"));
}

TEST_F(PriceProcessing, AServerThatStallsIsGivenUpAndTheOthersGoOn)
{
    SftpServer server;
    CreateFolderPath(server.root.filePath("RUIAN"));
    world.writeIndex(server.root.filePath("RUIAN"));
    world.writeArea(folders().ruianCache, 0);
    writePriceArchive({abertamy, 2023, 1, 12}, fields);
    writePriceArchive({abertamy, 2024, 1, 12}, fields); // needs the server
    writePriceArchive({abertamy, 2025, 1, 12}, {});
    writePriceArchive({hrebecna, 2023, 1, 12}, {});
    writePriceArchive({prachatice, 2023, 1, 12}, {{3, {2023, 4, 3}, "1", {officeParcel(prachatice, 1)}}});
    server.stall();
    const QString log = process(Progress2::DoneWithErrors, server.settings);
    EXPECT_EQ(log.count("    Stahuji    "), 1) << qPrintable(log);
    EXPECT_EQ(log.count("zůstává nezpracovaný"), 2);
    EXPECT_EQ(CacheListing().ofTerritory(abertamy).size(), 2);
}

TEST_F(PriceProcessing, AnArchiveThatFailsStaysNewAndTheOthersGoOn)
{
    world.writeArea(folders().ruianCache, 0);
    writeFileSafely(writePriceArchive({abertamy, 2022, 1, 12}, fields), "no archive");
    writePriceArchive({abertamy, 2024, 1, 12}, fields); // reaches into a territory that isn't there
    writePriceArchive({abertamy, 2025, 1, 12}, fields);
    writePriceArchive({prachatice, 2025, 1, 12}, {});
    const QString obstacle = folders().kn + "/CENY_ZP/CZ0315_Prachatice";
    writeFileSafely(obstacle, "a file in the folder's place");

    const QString log = process(Progress2::DoneWithErrors);
    EXPECT_EQ(log.count("zůstává nezpracovaný"), 3) << qPrintable(log);
    EXPECT_TRUE(problems.contains("Datový server není nastaven.")) << qPrintable(problems);
    EXPECT_EQ(fileNames(cached(""), "*"), QStringList{"[600016]_2025-1-12_#0[Abertamy].xml"});

    writePriceArchive({abertamy, 2022, 1, 12}, fields);
    QFile::remove(obstacle);
    world.writeArea(folders().ruianCache, areaOfHrebecna);
    writeFileSafely(folders().ruianCache + '/' + ruianFileName(hrebecna, RuianFile::Parcels), "<Data>");
    EXPECT_TRUE(process(Progress2::DoneWithErrors).contains("Nalezeno 3 nových"));
    EXPECT_EQ(user.heard.size(), 1); // of the damaged file

    world.writeArea(folders().ruianCache, areaOfHrebecna);
    EXPECT_TRUE(process(Progress2::Done).contains("Nalezeno 1 nových"));
}

TEST_F(PriceProcessing, CompletesEachKindOfPropertyFromTheRegister)
{
    world.writeArea(folders().ruianCache, 0);
    CUZK_RUIAN_Manager_KU area;
    area.KOD = abertamy;
    ASSERT_EQ(area.load(folders().ruianCache), RuianLoaded);
    area.stavby[2].Poly = {};
    // Two houses number 5, in two parts of the municipality.
    area.stavby[4].CastObce = 19;
    area.stavby[7].CastObce = 27;
    area.stavby[7].CislaDomovni = {90, 5};

    const auto completed = [&](Property property) {
        property.katuzeKod = property.katuzeKod ? property.katuzeKod : abertamy;
        KN_CenoveUdaje sales{{sale({property})}};
        completeFromRegister(sales, area);
        return sales.records[0].Nemovitosti[0];
    };
    const auto unitOn = [](const CUZK_RUIAN_Parcela &parcel) -> Property {
        return {.typ = Property::Unit,
                .KmenoveCislo = parcel.CIS,
                .PododdeleniCisla = parcel.PODC,
                .DruhCislovaniKod = parcel.DRUHC};
    };
    const Property gone = {.IdKN = 1,
                           .typ = Property::Parcel,
                           .cast_obce_kod = 27,
                           .CisloDomovni = 5,
                           .SoucastiStavba = true,
                           .TypStavebnihoObjektuKod = 1};
    enum Outline { OfParcel, OfBuilding };
    const struct {
        Property property;
        std::size_t number; // of the parcel and its building
        Outline outline;
    } cases[] = {
        {{.IdKN = area.parcely[5].Id, .typ = Property::Parcel}, 5, OfParcel},
        {gone, 7, OfParcel},
        {{.IdKN = area.stavby[3].IsKnId, .typ = Property::Building}, 3, OfBuilding},
        {{.IdKN = area.stavby[2].IsKnId, .typ = Property::Building}, 2, OfParcel},
        {unitOn(area.parcely[6]), 6, OfBuilding},
        {unitOn(area.parcely[2]), 2, OfParcel},
    };
    for (const auto &[property, number, outline] : cases) {
        SCOPED_TRACE(number);
        const Property found = completed(property);
        const CUZK_RUIAN_Parcela &parcel = area.parcely[number];
        EXPECT_EQ(found.IsknBudovaId, area.stavby[number].IsKnId);
        EXPECT_EQ(found.IdentifikacniParcela, parcel.Id);
        EXPECT_EQ(found.FormatBuildingDetails(),
                  "bytový dům,  Dokončení: 1.6.1985,  Zastavěná pl.: 120 m²,  Podlaží: 2");
        EXPECT_EQ(found.VymeraParcely, parcel.VYM);
        EXPECT_EQ(found.KmenoveCislo, property.IdKN == gone.IdKN ? 0 : parcel.CIS);
        EXPECT_TRUE(found.Poly == (outline == OfParcel ? geo::MultiPolygon{parcel.Poly} : area.stavby[number].Poly));
    }
    Property onBuildingParcel = unitOn(area.parcely[6]);
    onBuildingParcel.DruhCislovaniKod = 1;
    EXPECT_EQ(completed(onBuildingParcel).VymeraParcely, 0);
    EXPECT_EQ(completed({.IdKN = area.parcely[5].Id, .typ = Property::Parcel, .katuzeKod = hrebecna}).VymeraParcely, 0);
}

TEST_F(PriceProcessing, GivesThePricesOfPurchasesAmongAcquisitionTitles)
{
    world.writeArea(folders().ruianCache, 0);
    const std::vector<OfficeSale> sales = {{7, {2023, 2, 27}, "410000", {officeParcel(abertamy, 20)}},
                                           {8, {2023, 7, 3}, "820000", {officeParcel(abertamy, 21)}}};
    writePriceArchive({abertamy, 2023, 1, 6}, sales);
    writePriceArchive({abertamy, 2023, 7, 12}, sales);
    process(Progress2::Done);

    const struct {
        const char *type, *details, *effective;
        quint32 number;
        bool isFound;
    } cases[] = {
        {"Smlouva", "kupní", "Zápis proveden dne 03.07.2023.", 8, true},
        {"Smlouva o převodu", "kupní", "dne 31.2.2023", 7, true},
        {"Smlouva", "kupní", "Zápis proveden dne 03.07.2023.", 8, true},
        {"Smlouva", "kupní", "Zápis proveden dne 03.07.2023.", 9, false},
        {"Smlouva", "kupní", "Zápis proveden dne 03.07.2022.", 8, false},
        {"Smlouva", "kupní", "Zápis proveden dne 32.07.2023.", 8, false},
        {"Smlouva", "kupní", "", 8, false},
        {"Smlouva", "kupní smlouva", "Zápis proveden dne 03.07.2023.", 8, false},
        {"Dohoda", "kupní", "Zápis proveden dne 03.07.2023.", 8, false},
    };
    PurchasePriceSearch search;
    for (const auto &expected : cases) {
        KN_Nabyvaci title{{.tlist = expected.type,
                           .dalsi_udaje = expected.details,
                           .zplatneni_txt = expected.effective,
                           .IDENT_RIZENI = {"V", expected.number, 2023, 306},
                           .hasPriceRecord = !expected.isFound}};
        search.FindTitlePriceRecords(abertamy, {&title, 1});
        EXPECT_EQ(title.Listina.hasPriceRecord, expected.isFound) << &expected - cases;
    }
    ASSERT_EQ(search.found.records.size(), 2);
    EXPECT_EQ(search.found.findProceeding("V-8/2023-306")->cena, 820'000);
}
