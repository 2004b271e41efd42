#include "foundation/net/http.h"
#include "wsdp/links.h"
#include "wsdp/report.h"
#include "wsdp_test.h"

using Calls = WsdpTest;
using Verdict = WsdpVerdict;

static WsdpAnswer answerOf(const HttpServer::Reply &reply, const QByteArray &type = "text/xml")
{
    return WsdpAnswer(HttpReply{HttpReply::Answered, reply.status, type, reply.body});
}

TEST(Verdicts, FollowTheCodeBeforeTheLevel)
{
    const struct {
        HttpServer::Reply reply;
        Verdict::Outcome outcome;
        const char *text;
        std::size_t notices = 0;
    } cases[] = {
        {WsdpServer::message(0, "INFORMACE"), Verdict::Done, ""},
        {WsdpServer::message(9001), Verdict::Done, "", 1},
        {WsdpServer::message(206), Verdict::Done, "", 1},
        {WsdpServer::message(9000), Verdict::Refused, "9000: Zpráva číslo 9000"},
        {WsdpServer::message(555, "VAROVANI"), Verdict::Done, "555"},
        {WsdpServer::message(316), Verdict::Done, "316"},
        {WsdpServer::message(310), Verdict::Done, "není úplný"},
        {WsdpServer::message(315), Verdict::Nothing, "315"},
        {WsdpServer::message(520), Verdict::Nothing, "520"},
        {WsdpServer::message(304), Verdict::Gone, "304"},
        {WsdpServer::message(477, "VAROVANI"), Verdict::Busy, "za chvíli"},
        {WsdpServer::message(205), Verdict::PasswordExpired, "Administrace účtů"},
        {WsdpServer::message(454), Verdict::Refused, "číslo jednací"},
        {WsdpServer::fault("x:FailedAuthentication"), Verdict::LoginRefused, "15 minut"},
        {WsdpServer::fault("S:Server"), Verdict::Unknown, "Nejde to."},
        {{200, "<Envelope><Body><Response/></Body></Envelope>"}, Verdict::Unknown, "neobsahuje výsledek"},
        {{200, WsdpServer::message(0).body.chopped(3)}, Verdict::Unknown, "200"},
        {{503, "<html><body>Odstávka</body></html>"}, Verdict::Unknown, "503"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.reply.body.toStdString());
        const Verdict verdict = answerOf(c.reply).verdict;
        EXPECT_EQ(verdict.outcome, c.outcome);
        EXPECT_THAT(verdict.text, Says(c.text));
        EXPECT_EQ(verdict.text.isEmpty(), !*c.text);
        EXPECT_EQ(verdict.notices.size(), c.notices);
    }
    EXPECT_EQ(Verdict::ofMessages({{0}, {210}, {316}}).outcome, Verdict::Busy);
}

TEST(Answers, GiveAFileOnlyWhenItIsWhole)
{
    const auto fileOf = [](const QString &content, const QByteArray &before = {}, const QByteArray &after = {}) {
        HttpServer::Reply reply = WsdpServer::message(0, "INFORMACE", "<f>" + content + "</f>");
        reply.body = before + reply.body + after;
        const WsdpAnswer answer = answerOf(reply, before.isEmpty() ? "text/xml" : "multipart/related");
        EXPECT_EQ(answer.verdict.outcome, Verdict::Done);
        return answer.file(answer.response().child("f"));
    };
    EXPECT_EQ(fileOf("\n YWJj\r\nZA== "), "abcd");
    EXPECT_EQ(fileOf("YW*j"), "");

    const QString include = "<x:Include href='cid:a'/>";
    EXPECT_EQ(fileOf(include, "preamble\r\n--b \r\ncontent-id:<a>\r\n\r\n<x/>\r\n\r\n--b\r\n\r\n", "\r\n--b--"),
              "<x/>\r\n");
    EXPECT_EQ(fileOf(include, "--b\r\n\r\n", "\r\n--b\r\nContent-ID: <other>\r\n\r\nabc\r\n--b--"), "");
    EXPECT_EQ(fileOf(include, "--b\r\n\r\n", "\r\n--b\r\nContent-ID: <a>\r\n\r\nab"), "");
}

TEST(Answers, GiveAPriceOnlyToAFinishedReport)
{
    const struct {
        const char *stav, *cena, *price;
    } cases[] = {
        {"zpracován", "1250", "1 250 Kč"},
        {"zaúčtován", " 0.29 ", "0.29 Kč"},
        {"zpracován", "0", "0 Kč"},
        {"čeká", "0", ""},
        {"zrušen", "50", ""},
        {"nový stav", "50", ""},
        {"zpracován", "", ""},
        {"zpracován", "-5", ""},
        {"zpracován", "5,50", ""},
    };
    for (const auto &c : cases) {
        const QString list = "<reportList><report><id>7</id><cena>%1</cena><stav>%2</stav></report></reportList>";
        const WsdpReport report =
            readReports(answerOf(WsdpServer::message(0, "INFORMACE", list.arg(c.cena, c.stav)))).reports.at(0);
        EXPECT_EQ(report.canBeFetched() ? hellersToText(*report.price) : "", c.price) << c.stav << c.cena;
    }
}

TEST_F(Calls, ThePasswordGoesNowhereButToTheOfficeItself)
{
    const auto outcome = [] {
        return CUZK_WSDP({.user = "kancelar"}, WsdpServer::password).call({"ucet", "stavWS"}).verdict.outcome;
    };
    std::atomic<int> heard = 0;
    const auto listen = [&heard](const HttpServer::Request &) {
        ++heard;
        return HttpServer::Reply();
    };
    const ServerCertificate untrusted;
    const HttpServer plain(listen), impostor(listen, &untrusted);

    office.refuse("stavWS", {307, "", "Location: " + services().wsdp->toUtf8() + "/ucet\r\n"});
    EXPECT_EQ(outcome(), Verdict::Unknown);
    EXPECT_THAT(office.calls(), SizeIs(1));
    for (const HttpServer *other : {&plain, &impostor}) {
        services().wsdp = other->url("/ws");
        EXPECT_EQ(outcome(), Verdict::NotSent);
    }
    EXPECT_EQ(heard, 0);
}

TEST_F(Calls, ARefusedPasswordIsNotTriedAgain)
{
    CUZK_WSDP client({.user = "kancelar"}, "jiné");
    EXPECT_EQ(seznamSestav(client).verdict.outcome, Verdict::LoginRefused);
    EXPECT_EQ(seznamSestav(client).verdict.outcome, Verdict::LoginRefused);
    EXPECT_THAT(office.calls(), SizeIs(1));
}

TEST_F(Calls, ALinkNeedsItsSite)
{
    EXPECT_EQ(wsdpLink(WsdpLink::Guide), "");
    services().makerSite = "https://example.cz/";
    EXPECT_EQ(wsdpLink(WsdpLink::Guide), "https://example.cz/oceneni/prihlaseni-wsdp/");
}
