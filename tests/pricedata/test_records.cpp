#include "foundation/files.h"
#include "pricedata/rows.h"
#include "sales.h"
#include "support/record_check.h"

#include <QTemporaryDir>

TEST(PriceRecords, KeepEveryField)
{
    expectEveryFieldKept<KN_CenovyUdaj_Nemovitost, DeedPrice, KN_CenovyUdaj, KN_CenoveUdaje>();
}

TEST(PriceRecords, ComeFromTheirFileClassifiedAndWithBoxes)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("ceny.xml");
    ASSERT_TRUE(writeFileSafely(path, R"(<CUZK_Ceny><CenoveUdaje ArrayCount="7"><Rizeni>
        <KU>732630</KU><Rizeni_V>V-1/2020-306</Rizeni_V><datumZplatneni>27.10.2020 12:56:36</datumZplatneni>
        <cena>90000</cena><listinaTyp>Smlouva kupní, o zřízení věcného břemene</listinaTyp>
        <Nemovitosti>
          <Nemovitost><typ>1</typ><katuzeKod>732630</katuzeKod><VymeraParcely>100</VymeraParcely><Poly/></Nemovitost>
          <Nemovitost><typ>1</typ><katuzeKod>732711</katuzeKod><VymeraParcely>200</VymeraParcely>
            <DEF_X>15.00</DEF_X><DEF_Y>25.00</DEF_Y><Poly>MULTIPOLYGON(((10 20,10 30,20 30,10 20)))</Poly></Nemovitost>
          <Nemovitost><typ>1</typ><katuzeKod>732630</katuzeKod><VymeraParcely>60</VymeraParcely><DEF_X>50.00</DEF_X><DEF_Y>60.00</DEF_Y></Nemovitost>
        </Nemovitosti></Rizeni><rizeni/><Rizeni/></CenoveUdaje></CUZK_Ceny>)"));

    KN_CenoveUdaje sales{{sale({})}};
    EXPECT_FALSE(sales.LoadFile(folder.filePath("missing.xml")));
    ASSERT_TRUE(sales.LoadFile(path));
    ASSERT_EQ(sales.records.size(), 3);
    const KN_CenovyUdaj &land = sales.records[1];
    EXPECT_EQ(sales.findProceeding("V-1/2020-306"), &land);
    EXPECT_EQ(land.KupniSmlouva, KN_CenovyUdaj::PurchaseAmongOthers);
    EXPECT_TRUE(land.Nemovitosti[0].Box.isEmpty());
    EXPECT_EQ(land.Box, (geo::Box{{10, 20}, {50, 60}}));
    QStringList cells;
    for (int column = 0; column <= int(RecordColumn::Deed); ++column)
        cells += cellText(land, RecordColumn(column));
    EXPECT_EQ(cells.join('|'), "Prachatice  [732630] +1|POZEMKY|90 000|250.00|360|27.10.2020||3|||V-1/2020-306|"
                               "Smlouva kupní, o zřízení věcného břemene");
    EXPECT_EQ(sales.records[2].mainProperty(), nullptr);
}

TEST(PriceRecords, AreClassifiedByWhatWasSold)
{
    using namespace UnitUse;
    constexpr quint32 house = BuildingUse::FamilyHouse, block = BuildingUse::BlockOfFlats, garage = BuildingUse::Garage;
    const Property garden = parcel(5, 1000);
    Property bareMention = parcel(13, 100);
    bareMention.popis = "součástí je stavba";
    const struct {
        std::vector<Property> properties;
        const char *kind;
        quint32 main;
        double pricePerMetre;
    } cases[] = {
        {{garden, unit(Flat)}, "BYT", 1, 80'000},
        {{unit(Garage), unit(Flat)}, "BYT +garáž", 1, 80'000},
        {{unit(Flat), builtParcel(garage)}, "BYT +garáž", 0, 80'000},
        {{unit(Flat), unit(OtherRoom), builtParcel(garage)}, "BYT +nebyt", 0, 80'000},
        {{unit(Flat), unit(OtherRoom), unit(Garage)}, "BYT +garáž+nebyt", 0, 80'000},
        {{garden, unit(Workshop), unit(Flat), builtParcel(house)}, "BYT +jednotky", 2, 0},
        {{builtParcel(block, 0, ownHouse), unit(Flat)}, "BYT", 1, 80'000},
        {{builtParcel(block), builtParcel(garage), unit(Flat)}, "BUDOVY +jednotky", 2, 80'000},
        {{builtParcel(garage), building(house), unit(Studio)}, "BUDOVY +jednotky", 2, 80'000},
        {{unit(Flat), unit(Flat), unit(Studio)}, "BYTY (více)", 0, 0},
        {{unit(Flat), unit(Studio)}, "* jiné *", 0, 0},
        {{garden, unit(Studio)}, "ATELIER", 1, 80'000},
        {{unit(Studio), building(garage)}, "ATELIER +garáž", 0, 80'000},
        {{unit(Studio), unit(OtherRoom)}, "ATELIER +nebyt", 0, 80'000},
        {{unit(Studio), unit(OtherRoom), unit(Garage)}, "ATELIER +garáž+nebyt", 0, 80'000},
        {{unit(FlatsAndRooms), unit(Studio)}, "ATELIER +jednotky", 1, 0},
        {{garden, unit(Garage), unit(Garage)}, "GARÁŽ (jedn)", 1, 0},
        {{garden, unit(OtherRoom), unit(Workshop)}, "NEBYT", 1, 0},
        {{unit(Garage), unit(OtherRoom)}, "* jiné *", 0, 0},
        {{unit(Garage), building(garage)}, "* jiné *", 0, 0},
        {{unit(Garage), unit(99)}, "* jiné *", 0, 0},
        {{building(garage, 20), garden, builtParcel(house, 160), building(garage, 20)}, "RD", 2, 29'000},
        {{builtParcel(garage), builtParcel(house, 100)}, "RD", 1, 58'000},
        {{builtParcel(garage, 20), builtParcel(house)}, "RD", 1, 0},
        {{garden, builtParcel(house, 100), building(house, 100)}, "BUDOVA/y", 1, 29'000},
        {{garden, builtParcel(block, 100), building(garage)}, "BUDOVA/y", 1, 0},
        {{garden, bareMention}, "BUDOVA/y", 1, 0},
        {{garden, garden}, "POZEMKY", 0, 2900},
        {{garden, parcel(2)}, "POZEMKY", 0, 0}, // the register no longer has the field
        {{garden, buildingRight()}, "* jiné *", 0, 0},
        {{}, "* jiné *", 0, 0},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(&expected - cases);
        // What an earlier classification has left must not count.
        KN_CenovyUdaj record = sale({garden, garden, unit(Flat)});
        record.Nemovitosti = expected.properties;
        record.Classify();
        EXPECT_EQ(saleKindName(record.TypCU), expected.kind);
        EXPECT_EQ(record.HlavniNem, expected.main);
        EXPECT_DOUBLE_EQ(record.JednotkovaCena, expected.pricePerMetre);

        const KN_CenovyUdaj foreign = sale(expected.properties, record.cena, "EUR");
        EXPECT_EQ(foreign.TypCU, record.TypCU);
        EXPECT_EQ(foreign.JednotkovaCena, 0);
        EXPECT_EQ(foreign.priceText(), "5 800 000 EUR");

        record.DalsiCeny = {{1'200'000, "CZK"}};
        record.Classify();
        EXPECT_EQ(record.JednotkovaCena, 0);
        EXPECT_EQ(record.priceText(), "5 800 000; 1 200 000");
    }
}

TEST(PriceRecords, EstimateAFlatsAreaOnlyWhereItsShareLeavesNoDoubt)
{
    const struct {
        quint64 numerator, denominator, price;
        quint32 buildingUse;
        double area;
    } cases[] = {
        {7250, 184'317, 5'000'000, 6, 72.5},
        {43, 2886, 1'111'111, 6, 43},
        {1500, 184'317, 4'000'000, 6, 0}, // 15 or 150
        {1500, 184'317, 9'000'000, 6, 150},
        {7250, 100'000, 5'000'000, 6, 0},
        {7250, 0, 5'000'000, 6, 0},
        {7250, 184'317, 1'000'000, 6, 0}, // too cheap for 72.5
        {13, 457, 1'000'000, 6, 0},
        {1, 4, 3'000'000, 7, 52.5},
        {1, 4, 99'999, 7, 0},
        {1, 4, 3'000'000, 6, 0},
        {1, 5, 3'000'000, 7, 0},
        {1, 0, 3'000'000, 7, 0},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(&expected - cases);
        Property flat = unit(UnitUse::Flat, expected.numerator, expected.denominator);
        flat.ZpusobVyuzitiKod = expected.buildingUse;
        flat.PodlahovaPlocha = 210;
        const KN_CenovyUdaj record = sale({flat}, expected.price);
        EXPECT_EQ(record.Nemovitosti[0].PlochaJednotky, expected.area);
        EXPECT_EQ(record.JednotkovaCena, expected.area ? double(expected.price) / expected.area : 0);
    }
}

static QString cellsOf(const Property &property)
{
    QStringList cells;
    for (int column = 0; column <= int(PropertyColumn::Description); ++column)
        cells += cellText(property, PropertyColumn(column));
    return cells.join('|');
}

TEST(PriceRecords, DescribeTheirProperties)
{
    Property property{.typ = Property::Parcel,
                      .text = "st. 553",
                      .popis = "popis",
                      .jednotka_cislo = 9,
                      .cast_obce_kod = 404853,
                      .CisloDomovni = 280,
                      .vyuziti_kod = UnitUse::Flat,
                      .podil_citatel = 830,
                      .podil_jmenovatel = 9570,
                      .SoucastiStavba = true,
                      .VymeraParcely = 1250,
                      .ZpusobyVyuzitiPozemku = 12,
                      .DruhPozemkuKod = 13,
                      .TypStavebnihoObjektuKod = 1,
                      .ZpusobVyuzitiKod = 6,
                      .Dokonceni = {1, 6, 1985},
                      .DruhKonstrukceKod = 2,
                      .ObestavenyProstor = 4200,
                      .PocetBytu = 12,
                      .PocetPodlazi = 4,
                      .PodlahovaPlocha = 1100,
                      .ZastavenaPlocha = 310,
                      .Ulice = "Husova",
                      .CisloOrientacni = 5,
                      .CisloOrientacniPismeno = "a",
                      .PlochaJednotky = 83};
    const QString land = " (zastavěná plocha a nádvoří, společný dvůr, 1 250 m²)";
    const QString details = "\r\n  (bytový dům,  Dokončení: 1.6.1985,  Konstr.: Kámen,  Podlahová pl.: 1100 m²,  "
                            "Zastavěná pl.: 310 m²,  Podlaží: 4, Obestavěný prostor: 4200 m³, Bytů: 12)";
    const QString buildingCells = "|Husova 280/5a|1.6.1985|Kámen|1 100|310|4|4 200|12|popis";
    EXPECT_EQ(property.FormatDescription(), "Stavba č.p. 280  součástí st. 553" + land + details);
    EXPECT_EQ(cellsOf(property), "st. 553 souč.\r\nč.p. 280, Prachatice II|bytový dům|1 250" + buildingCells);

    property.SoucastiStavba = false;
    EXPECT_EQ(property.FormatDescription(), "Parcela st. 553" + land);
    EXPECT_EQ(cellsOf(property), "st. 553|zastavěná plocha a nádvoří\r\nspolečný dvůr|1 250|||||||||popis");

    property.typ = Property::Unit;
    EXPECT_EQ(property.FormatDescription(), "Jednotka 280/9 byt  Podíl: 830/9570" + details);
    EXPECT_EQ(cellsOf(property), "280/9|byt|83.00\r\nodhad z podílu" + buildingCells);

    EXPECT_EQ(property.FormatAddress(), "Husova 280/5a, Prachatice II");
    property.Ulice = "";
    EXPECT_EQ(property.FormatAddress(), "Prachatice II 280/5a");

    EXPECT_EQ((Property{.PocetBytu = 2, .PocetPodlazi = 3}).FormatBuildingDetails(), "Podlaží: 3, Bytů: 2");
    EXPECT_EQ((Property{.typ = Property::Parcel, .text = "901/7"}).FormatDescription(),
              "Parcela 901/7"); // divided since
    EXPECT_EQ(cellsOf({.typ = Property::BuildingRight, .text = "12/3"}), "k 12/3|||||||||||");
}
