#include "chapters/risk_fixture.h"
#include "chapters/riskservice.h"
#include "foundation/net/http.h"
#include "foundation/net/services.h"
#include "foundation/number.h"
#include "support/http_server.h"
#include "support/server_certificate.h"
#include "support/test_files.h"
#include "valuation/methodology.h"

#include <QFile>

#include <mutex>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class Floods : public RiskFixture {
protected:
    // They are sorted in this order, too.
    Floods()
    {
        for (const char *name : {"burdened_house.xml", "house_with_garden.xml", "building_right.xml"})
            load(name);
        httpTrustAuthority(certificate.pem());
        services().riskService = server.url("/");
    }
    ~Floods() override { services() = {}; }

    static LV_Item &sheet(int place) { return *g_Posudek.sheets->items[std::size_t(place)]; }
    static XmlRange idsOf(const XmlDocument &request)
    {
        return request.root().at("soap:Body|merx:GetRisks|merx:req|merx:parcelIds").children();
    }

    // Every parcel lies in the zone of the twenty years' flood, unless the test has planned another reply.
    HttpServer::Reply serve(const HttpServer::Request &request)
    {
        const std::scoped_lock lock(mutex);
        heard.push_back(request);
        if (const auto reply = planned.extract(heard.size()))
            return reply.mapped();
        XmlDocument document;
        document.parse(request.body);
        QByteArray parcels;
        for (const XmlNode id : idsOf(document))
            parcels += parcelRisk(uint64FromXml(id.raw()), 3);
        return {200, answerOf(parcels)};
    }

    // Runs the step and returns its log with the failures.
    std::string runStep()
    {
        Progress2 progress;
        LoadRun run(g_Posudek, progress);
        loadFloods(run);
        const std::scoped_lock lock(mutex); // for what the server's thread has written
        failures = run.failures();
        return (progress.log() + failures).toStdString();
    }
    static int storedAnswers() { return int(fileNames(g_Posudek.folders.dibavod, "*.xml").size()); }

    std::mutex mutex;
    std::vector<HttpServer::Request> heard;
    std::map<std::size_t, HttpServer::Reply> planned; // by the request's number, from 1
    QString failures;
    const ServerCertificate certificate;
    const HttpServer server{[this](const HttpServer::Request &request) { return serve(request); }, &certificate};
};

} // namespace

TEST_F(Floods, EachSheetIsAskedForOnce)
{
    services().riskServicePartner = "http://partner.example.cz";
    EXPECT_THAT(runStep(), HasSubstr("OK  načteny údaje pro 3 LV"));
    EXPECT_EQ(failures, "");
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0].method + ' ' + heard[0].path, "POST /MerixMAX/PropertyRiskService.svc");
    EXPECT_EQ(heard[0].header("content-type"), "application/soap+xml; charset=utf-8");
    EXPECT_EQ(heard[0].header("user-agent"), "MerixCORE MAP");

    XmlDocument request;
    ASSERT_TRUE(request.parse(heard[0].body));
    EXPECT_STREQ(request.root().attribute("xmlns:merx"), "http://partner.example.cz/MerixMAX");
    EXPECT_EQ(request.root().at("soap:Header|wsa:To").text(), server.url("/MerixMAX/PropertyRiskService.svc"));
    EXPECT_EQ(
        request.root().at("soap:Header|wsa:Action").text(),
        "http://partner.example.cz/MerixMAX/MerixGeo.MerixMAX.PropertyRist.Services.PropertyRiskService/GetRisks");
    std::vector<quint64> asked;
    for (const XmlNode id : idsOf(request))
        asked.push_back(uint64FromXml(id.raw()));
    const LV_Item &house = sheet(0);
    ASSERT_EQ(house.LV_Cislo, 101u);
    EXPECT_THAT(asked,
                ElementsAre(house.Parcely[0].IdKN, house.Parcely[1].IdKN, house.Stavby[0].ParcelyStavby[0].IdKN));
    EXPECT_EQ(house.Stavby[0].floodOfLand, 3);
    EXPECT_TRUE(QFile::exists(g_Posudek.folders.dibavod + "/765546_101.xml"));

    // A readable file is enough, even without any parcel; a damaged one is not.
    writeFileSafely(answerPath(sheet(1)), answerOf({}));
    writeFileSafely(answerPath(sheet(2)), answerOf(parcelRisk(1, 0)).chopped(9));
    runStep();
    EXPECT_EQ(heard.size(), 4u);
    EXPECT_TRUE(Dibavod_Parcely().LoadResponseFile(answerPath(sheet(2))));
    EXPECT_THAT(sheetsWithoutFloodAnswer(*g_Posudek.sheets), ElementsAre(&sheet(1)));
}

TEST_F(Floods, ANewerExtractIsAskedForWhenItNamesOtherLand)
{
    const LV_Item &house = sheet(0);
    runStep();
    const QString path = answerPath(house);
    const auto age = [&path](const QByteArray &answer) {
        writeFileSafely(path, answer);
        QFile file(path);
        return file.open(QFile::ReadWrite)
               && file.setFileTime(QDateTime(QDate(2020, 1, 1), {}), QFile::FileModificationTime);
    };
    ASSERT_TRUE(age(bytesOf(path)));
    runStep();
    EXPECT_EQ(heard.size(), 3u) << "its land is known";

    ASSERT_TRUE(age(answerOf(parcelRisk(house.Parcely[0].IdKN, 4))));
    planned[4] = {500, ""};
    runStep();
    EXPECT_EQ(house.Parcely[0].floodOfLand, 4);
    EXPECT_THAT(sheetsWithoutFloodAnswer(*g_Posudek.sheets), ElementsAre(&house));
    runStep();
    EXPECT_EQ(house.Parcely[1].floodOfLand, 3);
    EXPECT_THAT(sheetsWithoutFloodAnswer(*g_Posudek.sheets), IsEmpty());
}

TEST_F(Floods, OnlyAnAnswerWithoutParcelsLetsTheNextSheetBeAskedFor)
{
    const struct {
        HttpServer::Reply second;
        const char *failure;
        int stored;
    } cases[] = {
        {{200, answerOf({})}, "Dibavod - chyba (-3) stahování KU", 2},
        {{200, "no XML"}, "chyba (-3)", 2},
        {{500, answerOf(parcelRisk(1, 4))}, "chyba (500)", 1},
        {{.lost = true}, "chyba (-1)", 1},
    };
    for (const auto &each : cases) {
        for (const int place : {0, 1, 2})
            QFile::remove(answerPath(sheet(place)));
        planned[heard.size() + 2] = each.second;
        EXPECT_THAT(runStep(), HasSubstr(each.failure));
        EXPECT_EQ(storedAnswers(), each.stored) << each.failure;
        EXPECT_TRUE(sheet(0).hasFloodAnswer);
        EXPECT_FALSE(sheet(1).hasFloodAnswer);
    }
}

TEST_F(Floods, AnAnswerThatCannotBeStoredIsAFailure)
{
    QDir().mkpath(answerPath(sheet(0)) + "/in the way");
    EXPECT_THAT(runStep(), HasSubstr("Nelze zapsat"));
    EXPECT_THAT(failures.toStdString(), HasSubstr("chyba (-2)"));
}

TEST_F(Floods, NothingIsSentToAServerThatCannotBeTrusted)
{
    const ServerCertificate unknown;
    const auto handler = [this](const HttpServer::Request &request) { return serve(request); };
    const HttpServer impostor(handler, &unknown), plain(handler);
    for (const HttpServer *other : {&impostor, &plain}) {
        services().riskService = other->url({});
        EXPECT_THAT(runStep(), HasSubstr("chyba (-1)"));
        EXPECT_THAT(heard, IsEmpty());
        EXPECT_EQ(storedAnswers(), 0);
    }
}

TEST_F(Floods, StoredAnswersCountWithoutTheService)
{
    writeFileSafely(answerPath(sheet(0)), answerOf(parcelRisk(sheet(0).Parcely[1].IdKN, 4)));
    g_Posudek.metodika->Dibavod_disable = true;
    EXPECT_THAT(runStep(), Not(HasSubstr("Stahuji")));
    g_Posudek.metodika->Dibavod_disable = false;
    services().riskService = "";
    EXPECT_THAT(runStep(), HasSubstr("není nastavena adresa"));
    EXPECT_EQ(failures, "");
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_THAT(sheetsWithoutFloodAnswer(*g_Posudek.sheets), ElementsAre(&sheet(1), &sheet(2)));
}

TEST_F(Floods, PropertiesGetTheWorstZonesOfTheirLand)
{
    const auto buildings = [](std::initializer_list<int> zones) {
        QByteArray text;
        for (const int zone : zones)
            text += "<buildingRisk><buildingId>7</buildingId><buildingRiskFlood>" + QByteArray::number(zone)
                    + "</buildingRiskFlood></buildingRisk>";
        return "<buildings>" + text + "</buildings>";
    };
    XmlDocument document;
    document.parse(answerOf(parcelRisk(1, 0, buildings({0, 4})) + parcelRisk(2, 3, buildings({2})) + parcelRisk(3, 1)
                            + parcelRisk(1, 4) + "<other><parcelId>4</parcelId></other>"));
    Dibavod_Parcely answer;
    answer.ParseResponse(document);
    EXPECT_EQ(answer.parcels.size(), 4u);

    const std::vector<KN_ParcelaBase> land = {{.IdKN = 1}, {.IdKN = 2}, {.IdKN = 3}};
    LV_Item mixed(g_Posudek.sheets->list);
    mixed.Parcely = {{land[0]}, {land[2]}, {{.IdKN = 4}}};
    mixed.Parcely[0].hasBuildingPart = true;
    mixed.Parcely[0].STAVBA_NA_VICE_PARCELACH = land;
    mixed.Stavby.emplace_back().ParcelyStavby = land;
    KN_Jednotka &unit = mixed.Jednotky.emplace_back();
    unit.Stavby.emplace_back().ParcelyStavby = {land[0]};
    unit.Parcely = {{land[2]}};
    mixed.PravaStavby.emplace_back().PARCELY = {land[1], {.IdKN = 5}};
    EXPECT_THAT(CollectDibavodIds(mixed), ElementsAre(1, 2, 3, 4, 5));

    ApplyDibavod(answer, mixed);
    QStringList zones;
    mixed.forEachItem(
        [&](const PropertyNotes &item) { zones += QString("%1 %2").arg(item.floodOfLand).arg(item.floodOfBuilding); });
    EXPECT_THAT(zones, ElementsAre("0 2", "1 -1", "-1 -1", "3 2", "1 0", "3 2"));
}
