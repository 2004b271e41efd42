#include "database_fixture.h"
#include "portfolio/collateral.h"
#include "portfolio/revaluation.h"

using namespace testing;

namespace {

const QString linkLost = "Připojení k databázi bylo přerušeno.\r\nProgram provede znovu připojení.";

class Database : public WithDatabase {
protected:
    void SetUp() override { ASSERT_TRUE(database.Connect()) << qPrintable(user.heard.join('\n')); }

    const std::atomic<int> stop = 0;
    DBCore database{server().settings, stop};
};

struct Sample : DbRow {
    quint64 id = column("ID");
    qint32 code = column("Code");
    bool flag = column("Flag");
    double real = column("Real");
    DateDMY day = column("Day");
    Text<5> text = column("Text");
};

template <class Row, class Member> std::vector<Member> all(const Data<Row> &data, Member Row::*member)
{
    std::vector<Member> values;
    for (const Row &row : data.rows)
        values.push_back(row.*member);
    return values;
}

} // namespace

TEST_F(Database, GivesValuesOfWhateverTypeTheyHaveThere)
{
    const struct {
        const char *values;
        std::tuple<quint64, qint32, bool, double, DateDMY, QString> row;
    } cases[] = {
        {"18446744073709551615, -5, true, 12345678.25::float, date '2024-02-29', 'příliš'",
         {18'446'744'073'709'551'615u, -5, true, 12345678.25, {29, 2, 2024}, "příl"}},
        {"9007199254740993, 12.00, 2::smallint, 0.1, timestamp '2024-03-31 23:30', 42",
         {9'007'199'254'740'993, 12, true, 0.1, {31, 3, 2024}, "42"}},
        {"1.5e15::float, '7', false, 3, '2024-01-05', ''", {1'500'000'000'000'000, 7, false, 3, {5, 1, 2024}, ""}},
        {"NULL::bigint, NULL::int, NULL::bool, NULL::float, NULL::date, NULL", {}},
    };
    for (const auto &[values, expected] : cases) {
        Data<Sample> data;
        data.Load(database,
                  QString("SELECT 0 AS other, * FROM (VALUES (%1)) AS t(id, code, flag, real, day, text)").arg(values));
        ASSERT_EQ(data.rows.size(), 1u) << values;
        const Sample &row = data.rows[0];
        EXPECT_EQ(std::tuple(row.id, row.code, row.flag, row.real, row.day, *row.text), expected) << values;
    }
}

TEST_F(Database, LoadsAllOfAnAsset)
{
    server().execute(R"(
        ALTER TABLE dbo.Pledra_Stavba ALTER uuid TYPE uuid USING NULL;
        INSERT INTO dbo.Pledra_LV (ASSET_ID, Katastr, LV) VALUES (1, 2, 5), (1, 1, 9), (2, 1, 1);
        INSERT INTO dbo.Pledra_Parcela (ASSET_ID, parc_cislo) SELECT 1, generate_series(3000, 1, -1);
        INSERT INTO dbo.Pledra_Stavba (ASSET_ID, LV, IsUsed, uuid) VALUES
            (1, 1, 1, '00000000-0000-0000-0000-0000000000fe'), (1, 2, 0, '00000000-0000-0000-0000-0000000000ff');
        INSERT INTO dbo.Pledra_Dokument (ASSET_ID, ID_Dokument, LV, uuid, vztah_kod, popis) VALUES
            (1, 1, 1, 'a', 32, repeat('ř', 40000)), (1, 2, 2, 'b', 32, 'Pro: Česká spořitelna, a.s., Praha'),
            (1, 3, 3, 'c', 31, 'Česká spořitelna, a.s.'), (2, 4, 4, 'a', 32, 'Česká spořitelna, a.s.');
        INSERT INTO dbo.Pledra_DokumentVazba (ASSET_ID, ID_DokumentVazba, dokument_uuid) VALUES
            (1, 13, 'c'), (1, 12, 'b'), (1, 11, 'a'), (2, 14, 'b');)");
    Pledra_Asset asset;
    asset.Load(database, 1);
    EXPECT_THAT(user.heard, IsEmpty());
    EXPECT_THAT(all(asset.sheets, &CPledra_LV::LV), ElementsAre(9, 5));
    EXPECT_THAT(all(asset.parcels, &CPledra_Parcela::parc_cislo), AllOf(SizeIs(3000), Truly(std::ranges::is_sorted)));
    EXPECT_EQ(asset.usedBuildings(), 1);
    EXPECT_NE(*asset.buildings.rows.at(0).uuid, *asset.buildings.rows.at(1).uuid);
    EXPECT_THAT(all(asset.documents, &CPledra_Dokument::ID_Dokument), ElementsAre(1, 2, 3));
    EXPECT_TRUE(asset.documents.rows.at(0).popis == QString(31999, u'ř'));
    EXPECT_THAT(all(asset.links, &CPledra_DokumentVazba::ID_DokumentVazba), ElementsAre(11, 12, 13));
    EXPECT_THAT(all(asset.bankDocuments, &CPledra_Dokument::ID_Dokument), ElementsAre(2));
    EXPECT_THAT(all(asset.bankLinks, &CPledra_DokumentVazba::ID_DokumentVazba), ElementsAre(12));
}

TEST_F(Database, LoadsARevaluationThatHasAHeadAndACheck)
{
    server().execute(R"(
        INSERT INTO dbo.REV_Oceneni (REV_ID, ARCH_ID, BudouciStav) VALUES
            (1, 0, true), (2, 0, true), (3, 0, false), (4, 1, false), (5, 0, false);
        INSERT INTO dbo.REV_Kontrola (REV_ID, ARCH_ID, Typ) VALUES (1, 0, 2), (2, 0, 2), (3, 0, 2), (4, 0, 2), (5, 0, 1);
        INSERT INTO dbo.REV_LV (REV_ID, ARCH_ID, Stav, LV) VALUES
            (1, 0, 0, 10), (1, 0, 1, 11), (1, 1, 1, 12), (2, 0, 0, 20), (3, 0, 0, 30), (3, 0, 1, 31), (5, 0, 0, 50);)");
    const struct {
        quint64 id;
        std::vector<quint32> chosenSheets;
    } cases[] = {{1, {11}}, {2, {20}}, {3, {30}}, {4, {}}, {5, {}}};
    REV_Data revaluation;
    for (const auto &[id, chosenSheets] : cases) {
        EXPECT_EQ(revaluation.Load(database, id), !chosenSheets.empty()) << id;
        EXPECT_EQ(all(revaluation.chosen().sheets, &CREV_LV::LV), chosenSheets) << id;
    }
    EXPECT_THAT(user.heard, IsEmpty());
}

TEST_F(Database, TellsOnceOfATableThatItCannotReadAndLoadsTheOthers)
{
    server().execute("ALTER TABLE dbo.Pledra_LV DROP DatumLV; DROP TABLE dbo.Pledra_Parcela;"
                     "INSERT INTO dbo.Pledra_LV (ASSET_ID) VALUES (1);"
                     "INSERT INTO dbo.Pledra_Stavba (ASSET_ID, IsUsed) VALUES (1, 1);");
    Pledra_Asset asset;
    asset.Load(database, 2);
    EXPECT_THAT(user.heard, ElementsAre(mentions("chybí sloupce: DatumLV"), mentions("pledra_parcela")));
    asset.Load(database, 1);
    EXPECT_EQ(user.heard.size(), 2);
    EXPECT_EQ(database.failedStatements(), 4);
    EXPECT_THAT(asset.sheets.rows, IsEmpty());
    EXPECT_EQ(asset.usedBuildings(), 1);
}

TEST_F(Database, RepeatsAStatementAfterALostLink)
{
    server().cutLinks();
    EXPECT_EQ(database.select("SELECT 7").value().values.at(0).at(0).toInt(), 7);
    EXPECT_THAT(user.heard, ElementsAre(linkLost));
    EXPECT_EQ(database.failedStatements(), 0);
}

TEST_F(Database, GivesUpOnAStatementThatLosesTheLinkAgainAndAgain)
{
    EXPECT_FALSE(database.select("SELECT pg_terminate_backend(pg_backend_pid()), pg_sleep(300)"));
    EXPECT_THAT(user.heard, ElementsAre(linkLost, linkLost, linkLost, Ne(linkLost)));
    EXPECT_FALSE(database.Connected());
}

TEST_F(Database, SaysWhyItCannotBeOpenedButNotThePassword)
{
    ConfigDB1 wrongPassword = server().settings;
    wrongPassword.SQL_PASSWORD = "tajne";
    const struct {
        ConfigDB1 settings;
        const char *reason;
    } cases[] = {
        {wrongPassword, "password authentication failed"},
        {{"", "127.0.0.1,1", "zastavy", "eva", "tajne"}, "[FreeTDS]"},
        {{"", "127.0.0.1,1", "zastavy", "eva", "tajne};"}, "nesmí obsahovat"},
        {{}, "Config_ExtDB.xml"},
    };
    for (const auto &[settings, reason] : cases) {
        DBCore refused(settings, stop);
        EXPECT_FALSE(refused.Connect());
        EXPECT_FALSE(refused.select("SELECT 1"));
        const QString opening = "Nelze otevřít databázi " + *settings.SQL_DB + " na serveru " + *settings.SQL_SERVER;
        EXPECT_THAT(std::exchange(user.heard, {}),
                    ElementsAre(AllOf(mentions(opening), mentions(reason), Not(mentions("tajne")))));
    }
}
