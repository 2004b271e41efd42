#include "foundation/files.h"
#include "foundation/geo/projections.h"
#include "pricedata/descriptions.h"
#include "pricedata/officearchive.h"
#include "sales.h"
#include "support/price_samples.h"

#include <gmock/gmock.h>

static const std::vector<OfficeSale> autumn = {
    {12,
     {2020, 10, 27},
     "3450000.90",
     {{"PAR", 71'000'000'010, starePrachatice, "901/7", "č. 901/7 Staré Prachatice", ""},
      {"JED", 36'000'306, prachatice, "č.p. 41", "jednotka č. 410009, byt v budově č.p. 41"},
      {"XYZ", 5, prachatice}}},
    {13, {2020, 12, 1}, "140000", {{"PS", 6, prachatice}}, "EUR", "Smlouva směnná"},
};

TEST(OfficeArchive, IsReadMonthByMonth)
{
    const PriceFolders folders;
    const auto sales = LoadZip(writePriceArchive({prachatice, 2020, 10, 12}, autumn));
    ASSERT_TRUE(sales);
    ASSERT_EQ(sales->records.size(), 2);
    const KN_CenovyUdaj &first = sales->records[0];
    EXPECT_EQ(first.KU, prachatice);
    EXPECT_EQ(first.Rizeni_id, 20'200'000'012);
    EXPECT_EQ(first.Listina_id, 20'205'000'012);
    EXPECT_EQ(first.Rizeni_V, "V-12/2020-306");
    EXPECT_EQ(first.datumZplatneni, (EntryTime{{27, 10, 2020}, {12, 56, 36}}));
    EXPECT_EQ(first.cena, 3'450'000);
    EXPECT_EQ(sales->records[1].priceText(), "140 000 EUR");
    EXPECT_EQ(sales->records[1].listinaTyp, "Smlouva směnná");
    EXPECT_EQ(sales->records[1].Nemovitosti.at(0).typ, Property::BuildingRight);

    ASSERT_EQ(first.Nemovitosti.size(), 3);
    const Property &land = first.Nemovitosti[0], &flat = first.Nemovitosti[1];
    EXPECT_EQ(std::tuple(land.typ, land.IdKN, land.katuzeKod, land.teleso_id, land.teleso_cislo),
              std::tuple(Property::Parcel, 71'000'000'010, starePrachatice, 41'000'000'010, 417));
    EXPECT_EQ(land.point(), geo::Point());
    EXPECT_EQ(flat.jednotka_cislo, 9);
    EXPECT_EQ(first.Nemovitosti[2].typ, Property::Unknown);
    geo::Point degrees;
    geo::g_MercatorToWgs84.forward(flat.point(), degrees);
    EXPECT_NEAR(degrees.x, 14.00, 0.02);
    EXPECT_NEAR(degrees.y, 49.01, 0.02);
}

TEST(OfficeArchive, GivesThePriceOfEachDeedThatStatesOne)
{
    const PriceFolders folders;
    const std::pair<QStringList, QString> cases[] = {
        {{"2500000"}, "2 500 000"},
        {{"0", "2500000", "0"}, "2 500 000"},
        {{"1200000", "1300000"}, "1 200 000; 1 300 000"},
        {{"0", "0"}, "0"},
    };
    for (const auto &[stated, shown] : cases) {
        const OfficeSale sold = {.number = 1,
                                 .date = {2021, 3, 5},
                                 .cena = stated[0],
                                 .properties = {{"PAR", 5, prachatice}},
                                 .furtherDeeds = stated.mid(1)};
        const auto sales = LoadZip(writePriceArchive({prachatice, 2021, 3, 3}, {sold}));
        EXPECT_EQ(sales.value().records.at(0).priceText(), shown);
    }
}

TEST(OfficeArchive, IsReadWholeOrNotAtAll)
{
    const PriceFolders folders;
    const QString path = folders.root.filePath("archive.zip");
    const QByteArray october = officeMonth(prachatice, 2020, 10, autumn);
    const auto recordsOf = [&](const QList<std::pair<QString, QByteArray>> &entries, auto damage) {
        writeZip(path, entries);
        QByteArray bytes;
        ReadFileBytes(path, bytes);
        writeFileSafely(path, damage(bytes));
        QString error;
        const auto sales = LoadZip(path, &error);
        EXPECT_EQ(error.isEmpty(), sales.has_value());
        return sales ? int(sales->records.size()) : -1;
    };
    const std::identity intact;
    const QByteArray counted = QByteArray(october).replace("bez_mj", "ArrayCount=\"1\" bez_mj");
    EXPECT_EQ(recordsOf({{"a.xml", october}, {"mesic", counted}, {"b.xml", "<Jine/>"}, {"c.txt", "text"}}, intact), 2);
    EXPECT_EQ(recordsOf({{"a.xml", officeMonth(prachatice, 2020, 11, autumn)}}, intact), 0);

    EXPECT_EQ(recordsOf({{"a.xml", october}, {"b.XML", october.chopped(5)}}, intact), -1);
    EXPECT_EQ(recordsOf({{"b.xml", "<Jine/>"}}, intact), -1);
    EXPECT_EQ(recordsOf({{"a.xml", october}}, [](QByteArray zip) { return zip.replace("3450000", "9450000"); }), -1);
    EXPECT_EQ(recordsOf({{"a.xml", october}}, [](QByteArray zip) { return zip.chopped(30); }), -1);
    EXPECT_EQ(recordsOf({{"a.xml", october}}, [](QByteArray) { return QByteArray(); }), -1);
}

TEST(OfficeArchive, TellsBuildingsUnitsAndSharesInWords)
{
    const struct {
        Property::Kind kind;
        const char *text, *popis;
        const char *expected;
    } cases[] = {
        {Property::Parcel, "901/7", "č. 901/7 Prachatice", ""},
        {Property::Parcel, "st. 12", "stavební č. 12 Prachatice (součástí je stavba č.p. 928, čst obce Prachatice II)",
         "built=1 type=1 house=928 part=404853"},
        {Property::Parcel, "st. 12", "stavební č. 12 (součástí je stavba č.e. 7, 8, část obce prachatice i, garáž)",
         "built=1 type=2 house=7 part=404837"},
        {Property::Parcel, "st. 12", "stavební č. 12 (součástí je stavba č.p. 3, čst obce Abertamy)",
         "built=1 type=1 house=3"},
        {Property::Parcel, "st. 12", "stavební č. 12 (součástí je stavba budova bez čp/če, garáž)", "built=1 type=3"},
        {Property::Parcel, "st. 12", "stavební č. 12 (součástí je stavba vodn dlo, hráz)", "built=1 type=6"},
        {Property::Building, "rozestavěná budova", "", "type=4"},
        {Property::Building, "budova s rozestavěnými jednotkami", "", "type=7"},
        {Property::Building, "č.p. 15", "budova č.p. 15, část obce Staré Prachatice, na parcele st. 4",
         "type=1 house=15 part=404845"},
        {Property::Building, "č.p. 15", "budova č.p. 15, část obce Staré Prachatice", "type=1 house=15"},
        {Property::Unit, "č.p. 1140",
         "jednotka č. 11410014, byt v budově č.p. 1140, 1141, část obce Prachatice II, na parcele st. 28/1 Prachatice "
         "(součástí je stavba č.p. 1140, 1141, čst obce Prachatice II), st. 28/2 Prachatice, podl na společnch čstech "
         "domu a pozemku 43/2886",
         "type=1 house=1141 part=404853 unit=14 use=1 numbering=1 stem=28 sub=1 share=43 of=2886"},
        {Property::Unit, "č.e. 6",
         "jednotka č. 21, Jiný nebytový prostor v budově č.e. 6, na parcele 553 Prachatice, podíl na společných "
         "částech domu a pozemku 12345678901/98765432109",
         "type=2 house=6 unit=21 use=5 numbering=2 stem=553 share=12345678901 of=98765432109"},
        {Property::Unit, "", "jednotka č. x v budově, byt", ""},
        {Property::BuildingRight, "č.p. 15", "jednotka č. 21, byt v budově", ""},
    };
    for (const auto &[kind, text, popis, expected] : cases) {
        Property p{.typ = kind, .katuzeKod = prachatice, .text = text, .popis = popis};
        ParseDescriptions(p);
        const std::pair<const char *, quint64> values[] = {
            {"built", p.SoucastiStavba},       {"type", p.TypStavebnihoObjektuKod},
            {"house", p.CisloDomovni},         {"part", p.cast_obce_kod},
            {"unit", p.jednotka_cislo},        {"use", p.vyuziti_kod},
            {"numbering", p.DruhCislovaniKod}, {"stem", p.KmenoveCislo},
            {"sub", p.PododdeleniCisla},       {"share", p.podil_citatel},
            {"of", p.podil_jmenovatel}};
        QStringList found;
        for (const auto &[name, value] : values)
            if (value)
                found += QString("%1=%2").arg(name).arg(value);
        EXPECT_EQ(found.join(' '), expected) << popis;
    }
}
