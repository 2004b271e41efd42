#include "database_fixture.h"
#include "foundation/files.h"
#include "foundation/job.h"
#include "portfolio/imports.h"
#include "portfolio/solar/clientfile.h"

#include <QRegularExpression>
#include <QThread>

using namespace testing;

namespace {

class Imports : public WithDatabase, ProgressView {
protected:
    Imports() { job.setView(this); }

    // Asset 1 is complete, 2 has no used building, 3 isn't listed, 4 has no sheet, 5 shares a building with 1.
    static void addAssets()
    {
        server().execute(R"(
            INSERT INTO dbo.Pledra_LV (ASSET_ID) VALUES (1), (2), (3), (5);
            INSERT INTO dbo.Pledra_Stavba
                (ASSET_ID, Katastr, LV, IdKN, IsUsed, typ_kod, vyuziti_kod, cp, uuid, stavba_ruian_kod) VALUES
                (1, 600016, 10, 70123456789, 1, 1, 7, '12', 'a', 21), (1, 600016, 11, 102, 1, 1, 7, '13', '', 22),
                (1, 600016, 12, 103, 1, 1, 7, '14', 'c', 0), (1, 600016, 13, 0, 1, 1, 7, '15', 'd', 24),
                (1, 600016, 14, 105, 0, 1, 7, '16', 'e', 25), (2, 600016, 20, 201, 0, 1, 7, '', '', 26),
                (3, 600016, 30, 301, 1, 1, 7, '', '', 27), (4, 600016, 40, 401, 1, 1, 7, '', '', 28),
                (5, NULL, 11, 501, 1, 1, 7, '17', '', 29),
                (5, 600016, 11, 102, 1, 1, 7, '13', '', 22);
            INSERT INTO dbo.Pledra_Parcela (ASSET_ID, IdKN, parc_druh_cislovani, parc_cislo, parc_poddeleni, stavba_uuid)
                VALUES (1, 2, 2, 46, 2, 'a'), (1, 1, 1, 45, 0, 'a'), (1, 3, 2, 47, 0, NULL), (1, 4, 2, 48, 0, 'A');
            INSERT INTO dbo.CLCR (ASSET_ID, ACTIVE, CLIENT_CATEGORY, IC_RC, KLIENT_NAZEV)
                SELECT asset, 0, 'K' || n, 8001010000 + n, 'Klient ' || n
                FROM generate_series(12, 1, -1) AS n, unnest(ARRAY[1, 1, 2, 4, 5]) AS asset;)");
    }
    PortfolioImport importAssets(std::initializer_list<quint64> ids)
    {
        SolarCsvList list;
        for (const quint64 id : ids)
            list.push_back({.ASSET_ID = id});
        return ImportCollateralItems(list, {.Pledra = server().settings}, folders, job);
    }
    static QStringList linesOf(const QString &path)
    {
        QString text;
        ReadTextFile(path, text);
        return text.split("\r\n", Qt::SkipEmptyParts);
    }
    static QStringList described(const PortfolioImport &result)
    {
        QStringList texts;
        for (const KN_Stavba_Ex &building : result.buildings)
            texts += QString("%1 %2/%3 %4 (%5) na %6")
                         .arg(building.IdKN)
                         .arg(building.KATUZE_KOD)
                         .arg(building.CISLO_TEL)
                         .arg(building.typeAndNumbers())
                         .arg(building.ZPVYBU_KOD)
                         .arg(parcelNumbers(building.ParcelyStavby));
        return texts;
    }

    QTemporaryDir work;
    const ImportFolders folders{work.filePath("SOLAR"), work.filePath("user")};
    Progress2 job;
    std::function<void()> afterEachLine = [] {};

private:
    void advance(int, int) override { afterEachLine(); }
};

} // namespace

TEST_F(Imports, TakeTheFirstRevaluationThatExists)
{
    // Revaluation 7 has buildings in both states, 8 and 9 only in the future one, which 9 doesn't value.
    server().execute(R"(
        INSERT INTO dbo.REV_Oceneni (REV_ID, ARCH_ID, BudouciStav) VALUES (7, 0, true), (8, 0, true), (9, 0, false);
        INSERT INTO dbo.REV_Kontrola (REV_ID, ARCH_ID, Typ) VALUES (5, 0, 2), (7, 0, 2), (8, 0, 2), (9, 0, 2);
        INSERT INTO dbo.REV_LV (REV_ID, ARCH_ID, Stav) VALUES (7, 0, 1), (8, 0, 1), (9, 0, 1);
        INSERT INTO dbo.REV_Stavba (REV_ID, ARCH_ID, Stav, Katastr, LV, IdKN, IsUsed, typ_kod, vyuziti_kod, cp) VALUES
            (7, 0, 0, 600016, 10, 70123456789, true, 1, 7, '12'), (7, 0, 0, 600016, 10, 72, false, 1, 7, '13'),
            (7, 0, 1, 600016, 10, 73, true, 1, 7, '14'), (8, 0, 1, 600024, 20, 81, true, 2, 8, '5'),
            (9, 0, 1, 600016, 30, 91, true, 1, 7, '16');
        INSERT INTO dbo.REV_Parcela (REV_ID, ARCH_ID, Stav, parc_druh_cislovani, parc_cislo, parc_poddeleni, IdStavba)
            VALUES (7, 0, 0, 1, 45, 3, 70123456789), (7, 0, 0, 2, 46, 0, 72), (7, 0, 1, 2, 47, 0, 70123456789);)");
    const SolarCsvList list = {
        {"a", 123, {5, 7, 8}}, {"b", 124, {}}, {"c", 125, {5}}, {"d", 126, {8}}, {"e", 127, {9}}};
    const PortfolioImport result = ImportRevaluationItems(list, {.Lumexa = server().settings}, folders, job);

    EXPECT_THAT(user.heard, IsEmpty());
    EXPECT_THAT(described(result),
                ElementsAre("70123456789 600016/10 č.p. 12 (7) na St. 45/3", "81 600024/20 č.e. 5 (8) na "));
    EXPECT_THAT(linesOf(folders.logs + "/REV_Nalezeno.txt"),
                ElementsAre("123;5,7,8;nalezeno;7;", "126;8;nalezeno;8;", "127;9;nalezeno;9;"));
    EXPECT_THAT(linesOf(folders.logs + "/REV_Nenalezeno.txt"), ElementsAre("124;;nenalezeno;", "125;5;nenalezeno;"));
    EXPECT_TRUE(sameFields(loadClientFile(folders.solar, 70'123'456'789),
                           Solar_DORN{.ASSET_ID = 123, .uuid = "a", .REV_ID_used = 7}));
}

TEST_F(Imports, TakeTheUsedBuildingsOfListedAssets)
{
    addAssets();
    const PortfolioImport result = importAssets({1, 2, 3, 4, 5});

    EXPECT_THAT(user.heard, IsEmpty());
    EXPECT_THAT(described(result),
                ElementsAre("70123456789 600016/10 č.p. 12 (7) na St. 45, 46/2", "102 600016/11 č.p. 13 (7) na "));
    EXPECT_TRUE(result.foundLog.contains(QRegularExpression("/user/DORN_Nalezeno_20\\d{6}\\.txt$")));
    EXPECT_THAT(linesOf(result.foundLog), ElementsAre("1;nalezeno;", "5;nalezeno;"));
    EXPECT_THAT(linesOf(result.notFoundLog),
                ElementsAre("2;neobsahuje stavby;", "3;neni aktivni v CLCR;", "4;nenalezeno;"));
    EXPECT_THAT(result.summary(),
                AllOf(mentions("Nalezeno záznamů: 2"), mentions("ASSET_ID 1: č.p. 15"), mentions("ASSET_ID 5: č.p. 17"),
                      mentions(result.notFoundLog), Not(mentions("nebylo dokončeno"))));

    EXPECT_THAT(fileNames(folders.solar, "*.*"), ElementsAre("102_DORN.xml", "70123456789_DORN.xml"));
    const Solar_DORN client = loadClientFile(folders.solar, 102);
    EXPECT_EQ(std::tuple(client.KU, client.IdKn_s, client.ASSET_ID, *client.CLIENT_CATEGORY),
              std::tuple(600016u, 102u, 5u, QString("K1")));
    EXPECT_EQ(client.IC_RC.back(), 8'001'010'010u);
    EXPECT_EQ(*client.KLIENT_NAZEV.back(), "Klient 10");
}

TEST_F(Imports, KeepWhatTheOtherOneFoundOnTheAsset)
{
    addAssets();
    server().execute(R"(
        INSERT INTO dbo.REV_Oceneni (REV_ID, ARCH_ID, BudouciStav) VALUES (7, 0, false);
        INSERT INTO dbo.REV_Kontrola (REV_ID, ARCH_ID, Typ) VALUES (7, 0, 2);
        INSERT INTO dbo.REV_Stavba (REV_ID, ARCH_ID, Stav, Katastr, LV, IdKN, IsUsed) VALUES
            (7, 0, 0, 600016, 11, 102, true);)");
    const auto revalue = [&](quint64 asset) {
        ImportRevaluationItems({{"A-1", asset, {7}}}, {.Lumexa = server().settings}, folders, job);
    };
    const auto client = [&] {
        const Solar_DORN record = loadClientFile(folders.solar, 102);
        return std::tuple(record.ASSET_ID, *record.KLIENT_NAZEV[0], *record.uuid, record.REV_ID_used);
    };
    revalue(0);
    importAssets({1});
    EXPECT_EQ(client(), std::tuple(1u, "Klient 1", "A-1", 7u)) << "the revaluation came without its asset";
    for (const quint64 asset : {0, 1}) {
        revalue(asset);
        EXPECT_EQ(client(), std::tuple(1u, "Klient 1", "A-1", 7u)) << asset;
    }
    importAssets({1});
    EXPECT_EQ(client(), std::tuple(1u, "Klient 1", "A-1", 7u));
    revalue(2);
    EXPECT_EQ(client(), std::tuple(2u, "", "A-1", 7u)) << "the clients are those of another asset";
}

TEST_F(Imports, KeepWhatTheyHaveWhenTheyEndEarly)
{
    const std::function<void()> ends[] = {
        [] {
            server().refuseLogins();
            server().cutLinks();
        },
        [this] { job.abort(); },
    };
    for (const auto &end : ends) {
        server().reset();
        addAssets();
        afterEachLine = end;
        const PortfolioImport result = importAssets({5, 1, 2});
        EXPECT_THAT(described(result), SizeIs(1));
        EXPECT_EQ(loadClientFile(folders.solar, 102).ASSET_ID, 5u);
        EXPECT_FALSE(FileExists(result.notFoundLog)) << "what wasn't asked isn't missing";
        EXPECT_THAT(result.summary(), mentions("Zbývá záznamů: 2"));
    }
    EXPECT_THAT(user.heard, ElementsAre(mentions("bylo přerušeno"), mentions("Nelze otevřít databázi")));
}

TEST_F(Imports, EndWhenTheyAreStoppedThoughTheServerIsSilent)
{
    addAssets();
    server().execute("ALTER TABLE dbo.Pledra_LV RENAME TO silent;"
                     "CREATE VIEW dbo.Pledra_LV AS SELECT * FROM dbo.silent"
                     " WHERE ASSET_ID <> 1 OR pg_sleep(300) IS NOT NULL;");
    std::unique_ptr<QThread> person;
    afterEachLine = [&] {
        person.reset(QThread::create([this] {
            QThread::msleep(300);
            job.abort();
        }));
        person->start();
    };
    const PortfolioImport result = importAssets({5, 1, 2});
    person->wait();
    server().cutLinks(); // or the next test waits for its tables
    EXPECT_THAT(described(result), SizeIs(1));
    EXPECT_THAT(result.summary(), mentions("Zbývá záznamů: 2"));
    EXPECT_THAT(user.heard, IsEmpty());
}

TEST_F(Imports, DoNothingWithoutAConnection)
{
    server().refuseLogins();
    EXPECT_FALSE(importAssets({1}).connected);
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_THAT(folderNames(work.path()), IsEmpty());
}

TEST_F(Imports, TellOnceOfClientFilesThatCannotBeWritten)
{
    addAssets();
    writeFileSafely(folders.solar, "a file in the folder's place");
    EXPECT_THAT(importAssets({1, 5}).buildings, SizeIs(2));
    EXPECT_THAT(user.heard, ElementsAre(AllOf(mentions("102_DORN.xml"), mentions("70123456789_DORN.xml"))));
}
