// What the parts of a valuation decide and tell by themselves.
#include "support/own_trash.h"
#include "support/test_user.h"
#include "valuation/access.h"
#include "valuation/comparables.h"
#include "valuation/deedstore.h"
#include "valuation/head.h"
#include "valuation/photos.h"
#include "valuation/prices.h"
#include "valuation/protocols.h"
#include "valuation/risks.h"
#include "valuation/sheets.h"
#include "valuation/sources.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <gmock/gmock.h>

using testing::ElementsAre;

static void makeFile(const QString &path)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
}

TEST(Client, IsToldAsOnAnEnvelope)
{
    Objednatel client;
    client.nazevObce = "Brno";
    client.psc = 60200;
    client.nazevUlice = "Lipová";
    client.cisloDomovni = 15;
    EXPECT_EQ(client.FormatText(), ""); // an address alone is no client

    client.typCisloDomovni = 2;
    EXPECT_EQ(client.FormatAddressLine(), "Lipová č. ev. 15, 60200 Brno");

    client.typCisloDomovni = 1;
    client.cisloOrientacni = 3;
    client.cisloOrientacniPismeno = "a";
    client.nazevCastiObce = "Líšeň";
    client.nazevMestskehoObvodu = "Brno-Líšeň";
    client.spolecnost = "Stavby s.r.o.";
    client.titulPredJmenem = "Ing.";
    client.jmeno = "Jan";
    client.prijmeni = "Novák";
    EXPECT_EQ(client.FormatText(), "Stavby s.r.o.\r\nIng. Novák Jan\r\nLipová 15/3a\r\nLíšeň\r\n60200 Brno-Líšeň");
    EXPECT_EQ(client.FormatNameAndAddress("IČO 123", true),
              "Stavby s.r.o.  IČO 123\r\nJan Novák\r\nLipová 15/3a, Líšeň, 60200 Brno-Líšeň");

    // a village without streets
    client.nazevUlice = "";
    client.nazevCastiObce = client.nazevObce = "Lhota";
    client.cisloOrientacni = 0;
    client.cisloOrientacniPismeno = "";
    EXPECT_EQ(client.FormatAddressLine(), "č.p. 15, 60200 Lhota");
}

TEST(Address, NamesItsPlacesByTheirCodes)
{
    Adresa address;
    EXPECT_TRUE(address.FormatDetails(true).isEmpty());

    address.KatastrKod = 612405;
    address.ObecKod = 582786;
    address.CastObce = 411825;
    address.Momc = 551287;
    address.typCisloDomovni = 2;
    address.CisloDomovni = 5;
    EXPECT_EQ(address.FormatAddress(), "Líšeň č. ev. 5\r\nBrno"); // city districts go with streets only
    address.UliceNazev = "Houbalova";
    address.PSC = 62800;
    EXPECT_EQ(address.FormatAddress(), "Houbalova č. ev. 5\r\nLíšeň\r\n62800 Brno-Líšeň");

    address.AdresniMistoKod = 19234567;
    address.POS_X = 1855000.126;
    address.POS_Y = 6308000.5;
    const Adresa::Details details = {
        {"Kraj:", "Jihomoravský kraj"}, {"Okres:", "Brno-město"},    {"Obec:", "Brno"},
        {"KÚ:", "Líšeň  [612405]"},     {"Adr. místo:", "19234567"}, {"POS:", "1855000.13, 6308000.50"}};
    EXPECT_EQ(address.FormatDetails(true), details);
    EXPECT_EQ(address.FormatDetails(false), details.first(4));
}

TEST(Sheets, KnowWhatIsValued)
{
    PosudekLV list;
    PosudekLVitem &overview = list.LV.emplace_back();
    overview.Typ = PosudekLVitem::Overview;
    overview.sheets = {{600, 12}, {601, 1}};
    EXPECT_FALSE(list.AddNemItem(600, 12));
    EXPECT_TRUE(list.AddNemItem(600, 13));
    EXPECT_EQ(list.LV[1].LV_FNAME, "NEM-13_[600].xml");
    EXPECT_EQ(list.FindItem(601, 1), &list.LV[0]);
    EXPECT_EQ(list.FindItem(601, 2), nullptr);

    list.AddNem(600, 13, 5);
    list.changed = false;
    list.AddNem(600, 13, 5);
    list.AddNem(600, 99, 5);
    list.RemoveNem(600, 13, 6);
    EXPECT_FALSE(list.changed);
    EXPECT_TRUE(list.ContainsNem(600, 5));
    EXPECT_TRUE(list.ContainsNem(0, 5));
    EXPECT_FALSE(list.ContainsNem(601, 5));
    list.AddNem(601, 1, 7);
    EXPECT_TRUE(list.ContainsNem(601, 7)) << "the overview's";

    list.AddValuedOwner(600, 13, 8, 1, 2);
    list.AddValuedOwner(600, 13, 8, 1, 3);
    ASSERT_EQ(list.LV[1].VL_LIST.size(), 1u);
    EXPECT_EQ(list.LV[1].VL_LIST[0].P_JMENOVATEL, 2u);
}

TEST(Sheets, TellTheirFilesWhenTheyLeave)
{
    QTemporaryDir folder;
    for (const char *name : {"LV-7.xml", "LV-7.pdf", "LV-8.xml"})
        makeFile(folder.filePath(name));
    PosudekLV list;
    for (const quint32 number : {7, 8}) {
        PosudekLVitem &item = list.LV.emplace_back();
        item.KU = 600;
        item.LV = number;
        item.LV_FNAME = QString("LV-%1.xml").arg(number);
    }
    EXPECT_THAT(list.RemovePV("LV-8.xml", folder.path()), testing::IsEmpty());
    EXPECT_EQ(list.LV.size(), 2u);
    EXPECT_THAT(list.RemoveLV(600, 7, folder.path()),
                ElementsAre(folder.filePath("LV-7.xml"), folder.filePath("LV-7.pdf")));
    EXPECT_EQ(list.LV.size(), 1u);
}

TEST(Access, IsARiskWhenAParcelIs)
{
    Pristup way;
    way.nazev = "cesta";
    EXPECT_EQ(way.FormatCaption(0), "cesta");
    way.KU2 = 602582;
    EXPECT_EQ(way.FormatCaption(3), "(3) cesta (Benice)");
    way.KU1 = 612405;
    EXPECT_EQ(way.FormatCaption(0), "cesta (Líšeň, Benice)");

    way.Parcely.resize(2);
    EXPECT_FALSE(way.UpdateRiskFlag());
    way.Parcely[1].is_riziko = PristupParcela::IsRisk;
    EXPECT_TRUE(way.UpdateRiskFlag());
    way.is_podminka = 1;
    EXPECT_FALSE(way.UpdateRiskFlag());
    way.Parcely.pop_back();
    EXPECT_TRUE(way.UpdateRiskFlag());
    EXPECT_EQ(way.is_riziko, 0u);
    EXPECT_EQ(way.is_podminka, 0u);
    EXPECT_FALSE(way.UpdateRiskFlag());
}

// And they are written again.
TEST(Sources, OfEarlierVersionsGetTheTimeOfTheLastChoice)
{
    Podklady sources;
    XmlDocument file;
    ReadXml(sources, file.createRoot("Podklady"));
    EXPECT_NE(sources.prilohy_date, 0u);
    EXPECT_TRUE(sources.changed);
}

TEST(Photos, ShowMarksWhereThereAreSome)
{
    QTemporaryDir folder;
    FotoDoc photos;
    EXPECT_EQ(photos.GetNextNumber(), 0u);
    photos.FotoSeznam = {{0, "", "", "a.jpg", "a_m.jpg"}, {4, "", "", "b.jpg", ""}, {2}};
    EXPECT_EQ(photos.GetNextNumber(), 5u);

    makeFile(folder.filePath("a.jpg"));
    EXPECT_EQ(photos.FotoSeznam[0].GetImagePath(folder.path()), folder.filePath("a.jpg"));
    makeFile(folder.filePath("a_m.jpg"));
    EXPECT_EQ(photos.FotoSeznam[0].GetImagePath(folder.path()), folder.filePath("a_m.jpg"));
    EXPECT_EQ(photos.FotoSeznam[1].GetImagePath(folder.path()), "");
    EXPECT_EQ(photos.FotoSeznam[2].GetImagePath(folder.path()), "");
}

TEST(DeedStore, FindsDeedsByTheirProceeding)
{
    QTemporaryDir folder;
    ListinyStore store(folder.path());
    EXPECT_TRUE(store.FindByRizeni("V-1/2020-5").isEmpty());
    makeFile(folder.filePath("2020/123_V-1_2020-5.pdf"));
    makeFile(folder.filePath("abc.pdf"));
    makeFile(folder.filePath("9_V-1_2020-5.txt"));
    store.Scan();
    EXPECT_THAT(store.FindByRizeni("V-1/2020-5"), ElementsAre("2020/123_V-1_2020-5.pdf"));
    EXPECT_THAT(store.ids, testing::UnorderedElementsAre(123, 0));

    makeFile(folder.filePath("124_V-2_2020-5.pdf"));
    store.Scan();
    EXPECT_EQ(store.ids.size(), 2u);
    store.Scan(true);
    EXPECT_EQ(store.ids.size(), 3u);
}

TEST(Risks, StartWithTheUsualOnesAndAreCounted)
{
    Rizika risks;
    risks.InitOstatni();
    EXPECT_TRUE(risks.changed);
    std::vector<quint32> codes;
    for (const auto &item : risks.rizika_ostatni)
        codes.push_back(item.Kod);
    EXPECT_THAT(codes, ElementsAre(1, 2, 10, 30, 40, 50, 60));
    risks.InitOstatni();
    EXPECT_EQ(risks.rizika_ostatni.size(), 7u);

    risks.rizika_ostatni[0].is_riziko = Riziko::Risk;
    risks.rizika_ostatni[1].is_riziko = Riziko::Commented;
    risks.rizika_ostatni[1].is_podminka = 1;
    risks.rizika_LVB1.resize(2);
    risks.rizika_LVB1[0].is_riziko = Riziko::Commented;
    risks.rizika_LVB1[0].is_podminka = 1;
    const auto counts = risks.CountStates();
    EXPECT_EQ(counts.ostatni.risks, 1);
    EXPECT_EQ(counts.ostatni.commented, 1);
    EXPECT_EQ(counts.conditions, 1); // rights in favour of the property set none
    EXPECT_EQ(counts.commentedLVB1, 1);
    EXPECT_TRUE(risks.HasOstatniRiziko1());
}

TEST(Risks, NameTheirSheetsAndRights)
{
    constexpr quint32 benice = 602582;
    Rizika_LVC rights;
    Rizika_Ochrany protection;
    for (const quint32 number : {10, 10, 12, 10}) {
        rights.ID.push_back({number, number, benice});
        protection.ID.push_back({number, number, benice});
    }
    EXPECT_THAT(rights.FormatLVs(true), ElementsAre("LV 10, KÚ Benice", "LV 12, KÚ Benice", "LV 10, KÚ Benice"));
    rights.ID[0].TYPRAV_KOD = rights.ID[2].TYPRAV_KOD = 47;
    rights.ID[1].TYPRAV_KOD = 32;
    rights.ID[3].NAZEV = "cesta";
    EXPECT_THAT(rights.FormatRightTypes(),
                ElementsAre("Věcné břemeno chůze a jízdy", "Zástavní právo smluvní", "cesta"));
    EXPECT_THAT(protection.FormatLVs(false), ElementsAre("10 Benice  2 x", "12 Benice  1 x", "10 Benice  1 x"));
}

TEST(Risks, FloodsCallForAnInsurance)
{
    Rizika risks;
    risks.rizika_zaplavy.resize(2);
    for (Rizika_Zaplavy &zone : risks.rizika_zaplavy)
        zone.applies = true;
    risks.rizika_zaplavy[0].Stupen = 2;
    risks.SetRatingFromZaplavy(true);
    EXPECT_EQ(risks.pojisteni_zaplava, 0u);
    risks.rizika_zaplavy[1].Stupen = 3;
    risks.SetRatingFromZaplavy(true);
    EXPECT_EQ(risks.pojisteni_zaplava_text, "doporučuji");

    const std::vector<Rizika_Zaplavy> zones = std::exchange(risks.rizika_zaplavy, {});
    risks.SetRatingFromZaplavy(false);
    EXPECT_EQ(risks.pojisteni_zaplava_text, "doporučuji") << "a sheet has no answer";
    risks.SetRatingFromZaplavy(true);
    EXPECT_EQ(risks.pojisteni_zaplava_text, "");

    for (const quint32 chosen : {1u, 2u}) { // what the appraiser has chosen stays
        risks.pojisteni_zaplava = chosen;
        for (const auto &present : {zones, {}}) {
            risks.rizika_zaplavy = present;
            risks.SetRatingFromZaplavy(true);
            EXPECT_EQ(risks.pojisteni_zaplava, chosen);
            EXPECT_EQ(risks.deniesNeededInsurance(), chosen == 1 && !present.empty());
        }
    }
}

TEST(LandPrices, FollowTheMarketAnalysis)
{
    ZemedelskePozemkyCeny prices;
    ZPCena &row = prices.Ceny.emplace_back();
    row.DRUPOZ_KOD = 2;
    row.ZPF = 3;
    row.koeficient = -10;
    AnalyzaVyhodnoceni analysis;
    AnalyzaVyhodnoceniItem &land = analysis.List.emplace_back();
    land.kategorie_druh = 2;
    land.cena_prumer = 100;
    land.cena_user = 50;

    EXPECT_FALSE(prices.GetCena(600, 12, 2, 3, analysis)); // without comparables the mean means nothing
    land.sales = 1;
    EXPECT_DOUBLE_EQ(*prices.GetCena(600, 12, 2, 3, analysis), 90);
    land.cena_vyber = AnalyzaVyhodnoceniItem::Own;
    land.sales = 0;
    EXPECT_DOUBLE_EQ(*prices.GetCena(600, 12, 2, 3, analysis), 45);

    EXPECT_FALSE(prices.GetCena(600, 12, 2, 4, analysis));
    prices.Metodika = ZemedelskePozemkyCeny::BySheet;
    EXPECT_FALSE(prices.GetCena(600, 12, 2, 3, analysis));
    row.KATUZE_KOD = 600;
    row.CISLO_TEL = 12;
    EXPECT_TRUE(prices.GetCena(600, 12, 2, 3, analysis));
}

TEST(Protocols, LiveInNumberedFolders)
{
    TestUser user;
    QTemporaryDir valuation;
    const OwnTrash trash(valuation.filePath("home"));
    const QString folder = valuation.filePath("PROTOKOLY");
    for (const char *name : {"1", "2", "10", "2 - kopie", "abc", "0"})
        QDir().mkpath(folder + '/' + name);
    const auto numbers = [](const Protokoly &protocols) {
        std::vector<quint32> numbers;
        for (const auto &protocol : protocols.list())
            numbers.push_back(protocol->Poradi);
        return numbers;
    };

    Protokoly protocols;
    protocols.load(folder);
    protocols.load(folder);
    EXPECT_THAT(numbers(protocols), ElementsAre(1, 2, 10)); // also without their files
    EXPECT_EQ(protocols.add(folder, 11), 0);
    EXPECT_EQ(protocols.add(folder, 11), 0);
    EXPECT_EQ(protocols.remove(folder, 2), 0);
    EXPECT_EQ(protocols.remove(folder, 3), 0);
    EXPECT_THAT(numbers(protocols), ElementsAre(1, 10, 11));

    protocols.list()[1]->Poznamka = "střecha";
    protocols.list()[1]->changed = true;
    ChangedFiles files;
    protocols.addChanged(files, folder);
    EXPECT_TRUE(files.save());
    Protokoly again;
    again.load(folder);
    ASSERT_THAT(numbers(again), ElementsAre(1, 10, 11));
    EXPECT_EQ(again.list()[1]->Poznamka, "střecha");
    EXPECT_EQ(again.list()[2]->Vyhotoveni, DateDMY::today());

    EXPECT_EQ(protocols.add(valuation.filePath("neni"), 1), -1);
    EXPECT_EQ(user.heard.size(), 1);
}
