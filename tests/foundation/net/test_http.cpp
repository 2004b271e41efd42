#include "foundation/net/http.h"
#include "support/http_server.h"
#include "support/server_certificate.h"

#include <QCoreApplication>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>

#include <future>

#include <gmock/gmock.h>

using testing::HasSubstr;

static constexpr int megabyte = 1 << 20;

static HttpServer::Reply reply(const QByteArray &method, const QByteArray &path, const QByteArray &body)
{
    if (path == "/k%C5%AF%C5%88?a=%20b")
        return {200, "kůň", "Content-Type: Text/Plain; charset=utf-8\r\n"};
    if (path == "/elsewhere")
        return {307, "", "Location: /k%C5%AF%C5%88?a=%20b\r\n"};
    if (path == "/circle")
        return {302, "", "Location: /circle\r\n"};
    if (path == "/file")
        return {302, "", "Location: file:///etc/hostname\r\n"};
    if (path == "/cut")
        return {.body = "half of it is lost", .cut = true};
    if (path == "/packed") // a kilobyte on the wire
        return {200, qCompress(QByteArray(megabyte, 'x')).mid(4), "Content-Encoding: deflate\r\n"};
    return {404, method + body};
}

TEST(Http, TellsWhatBecameOfARequest)
{
    using enum HttpReply::Outcome;
    const HttpServer server(reply);
    const std::atomic<int> stopped = 1;
    const QString moved = server.url("/elsewhere");
    const struct {
        HttpRequest request;
        HttpReply::Outcome outcome;
        int status;
        QByteArray body;
    } cases[] = {
        {{server.url("/kůň?a= b")}, Answered, 200, "kůň"},
        {{.url = server.url("/x"), .body = "ž"}, Answered, 404, "POSTž"},
        {{.url = server.url("/x"), .body = QByteArray()}, Answered, 404, "POST"},
        {{server.url("/x")}, Answered, 404, "GET"},
        {{moved}, Answered, 200, "kůň"},
        {{.url = moved, .followRedirects = false}, Answered, 307},
        {{.url = moved, .body = "heslo"}, Answered, 307},
        {{.url = moved, .headers = {"authorization: Bearer heslo"}}, Answered, 307},
        {{QString(moved).replace("//", "//jan:heslo@")}, Answered, 307},
        {{server.url("/circle")}, Answered, 302},
        {{server.url("/file")}, Answered, 302},
        {{.url = server.url("/packed"), .sizeLimit = megabyte}, Answered, 200, QByteArray(megabyte, 'x')},
        {{.url = server.url("/packed"), .sizeLimit = megabyte - 1}, AnswerLost},
        {{server.url("/cut")}, AnswerLost},
        {{.url = moved, .watch = {&stopped}}, NotSent},
        {{"file:///etc/hostname"}, NotSent},
        {{"http://127.0.0.1:1/"}, NotSent},
    };
    HttpSession session; // nothing of a request may stay for the next one
    for (const auto &expected : cases) {
        SCOPED_TRACE(&expected - cases);
        const HttpReply answer = session.fetch(expected.request);
        EXPECT_EQ(answer.outcome, expected.outcome);
        EXPECT_EQ(answer.status, expected.status);
        EXPECT_TRUE(answer.body == expected.body);
        EXPECT_EQ(answer.error.isEmpty(), expected.outcome == Answered);
    }
    EXPECT_EQ(httpFetch({moved}).contentType, "text/plain");
}

TEST(Http, NothingIsSentToAServerWhoseCertificateDoesNotCheckOut)
{
    const ServerCertificate good, unknown, ofAnother("DNS:example.cz");
    httpTrustAuthority(good.pem());
    httpTrustAuthority(ofAnother.pem());
    for (const ServerCertificate *certificate : {&good, &unknown, &ofAnother}) {
        std::atomic<bool> heard = false;
        const HttpServer server(
            [&heard](const HttpServer::Request &request) {
                heard = true;
                return HttpServer::Reply{200, request.header("action") + request.body};
            },
            certificate);
        const HttpReply answer = httpFetch({.url = server.url("/"), .body = "b", .headers = {"Action: a"}});
        const bool checksOut = certificate == &good;
        EXPECT_EQ(answer.outcome, checksOut ? HttpReply::Answered : HttpReply::NotSent) << qPrintable(answer.error);
        EXPECT_EQ(answer.body, checksOut ? "ab" : "");
        EXPECT_EQ(heard, checksOut);
    }
}

TEST(Http, NoRedirectLeadsFromHttpsToHttp)
{
    const ServerCertificate certificate;
    httpTrustAuthority(certificate.pem());
    const auto leadOn = [](const HttpServer::Request &request) { // "/http://..." leads to that address
        return request.path == "/" ? HttpServer::Reply{200}
                                   : HttpServer::Reply{302, "", "Location: " + request.path.mid(1) + "\r\n"};
    };
    const HttpServer plain(leadOn), secure(leadOn, &certificate);
    EXPECT_EQ(httpFetch({plain.url('/' + secure.url("/"))}).status, 200);
    EXPECT_EQ(httpFetch({secure.url('/' + plain.url("/"))}).status, 302);
    EXPECT_EQ(httpFetch({plain.url('/' + secure.url('/' + plain.url("/")))}).status, 302);
}

// The test itself plays the server, byte by byte.
class HttpOnTheWire : public testing::Test {
protected:
    HttpOnTheWire() { server.listen(QHostAddress::LocalHost); }

    std::future<HttpReply> start(HttpRequest request)
    {
        request.url = QString("http://127.0.0.1:%1/").arg(server.serverPort());
        return std::async(std::launch::async, [this, request] { return session.fetch(request); });
    }
    // The next request, from whichever connection brings it.
    std::string receive()
    {
        QByteArray request;
        while (!request.contains("\r\n\r\n")) {
            if (server.waitForNewConnection(5)) {
                client = server.nextPendingConnection();
                ++connections;
            }
            if (client && client->waitForReadyRead(5))
                request += client->readAll();
        }
        return request.toStdString();
    }
    void send(const QByteArray &bytes)
    {
        client->write(bytes);
        client->waitForBytesWritten();
    }

    HttpSession session;
    QTcpServer server;
    QTcpSocket *client = nullptr;
    int connections = 0;
};

TEST_F(HttpOnTheWire, ASessionKeepsItsConnectionButNeverRepeatsAPost)
{
    QCoreApplication::setApplicationVersion("1.2");
    for (const QString agent : {"", "Mapa"}) {
        auto answer = start({.userAgent = agent});
        EXPECT_THAT(receive(), HasSubstr(agent.isEmpty() ? "User-Agent: MerixCORE/1.2\r\n" : "User-Agent: Mapa\r\n"));
        send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
        EXPECT_TRUE(answer.get().ok());
    }
    EXPECT_EQ(connections, 1);

    auto answer =
        start({.body = "order", .contentType = "text/xml", .headers = {"Action: a\r\nb: c"}, .totalSeconds = 30});
    EXPECT_THAT(receive(), testing::AllOf(HasSubstr("Content-Type: text/xml\r\n"), HasSubstr("Action: a  b: c\r\n")));
    client->abort();
    EXPECT_EQ(answer.get().outcome, HttpReply::AnswerLost);
    EXPECT_FALSE(server.waitForNewConnection(0)) << "it was sent again";
}

TEST_F(HttpOnTheWire, AnAnswerThatNeverEndsIsGivenUpOrStopped)
{
    const auto trickle = [&](std::future<HttpReply> &answer) {
        send("HTTP/1.1 200 OK\r\nContent-Length: 1000000\r\n\r\n");
        while (answer.wait_for(std::chrono::milliseconds(20)) == std::future_status::timeout)
            send("x");
        return answer.get();
    };
    std::atomic<int> stop = 0;
    auto answer = start({.watch = {&stop, [&](int, qint64) { stop = 1; }}});
    receive();
    const HttpReply stopped = trickle(answer);
    EXPECT_EQ(stopped.outcome, HttpReply::AnswerLost);
    EXPECT_EQ(stopped.error, "Přenos byl přerušen.");

    answer = start({.totalSeconds = 1});
    ASSERT_TRUE(server.waitForNewConnection(60'000));
    client = server.nextPendingConnection();
    EXPECT_EQ(trickle(answer).error, "Server neodpověděl včas.");
}
