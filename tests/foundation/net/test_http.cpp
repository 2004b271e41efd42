#include "foundation/files.h"
#include "foundation/net/http.h"
#include "support/http_server.h"

#include <QDir>
#include <QTemporaryDir>

#include <gmock/gmock.h>

static HttpServer::Reply reply(const QByteArray &method, const QByteArray &path, const QByteArray &body)
{
    if (path == "/k%C5%AF%C5%88?a=%20b")
        return {200, "kůň"};
    if (path == "/elsewhere")
        return {302, "", "Location: /k%C5%AF%C5%88?a=%20b\r\n"};
    if (path == "/file")
        return {302, "", "Location: file:///etc/hostname\r\n"};
    if (path == "/cut")
        return {.body = "half of it is lost", .cut = true};
    if (method == "POST")
        return {400, "{\"popis\":\"" + body + "\"}"};
    return {404, "nothing here"};
}

TEST(Http, TextsAndFilesComeOnlyFromTheWeb)
{
    const HttpServer server(reply);
    QTemporaryDir folder;
    const struct {
        QString url;
        int result;
        QByteArray content;
    } cases[] = {
        {server.url("/kůň?a= b"), 0, "kůň"},     {server.url("/elsewhere"), 0, "kůň"},
        {server.url("/x"), 404, "nothing here"}, {server.url("/cut"), -1, ""},
        {server.url("/file"), -1, ""},           {"file:///etc/hostname", -1, ""},
        {"http://127.0.0.1:1/", -1, ""},
    };
    for (const auto &[url, result, content] : cases) {
        QString text = "old";
        EXPECT_EQ(HttpGetString(url, text), result) << url.toStdString();
        EXPECT_EQ(text, content);
        const QString path = folder.filePath("x");
        EXPECT_EQ(HttpDownloadFile(url, path), result);
        QByteArray bytes;
        ReadFileBytes(path, bytes);
        EXPECT_EQ(bytes, content);
        QFile::remove(path);
    }
    EXPECT_TRUE(QDir(folder.path()).isEmpty());
}

TEST(Http, APostBringsStatusAndAnswer)
{
    const HttpServer server(reply);
    const HttpReply answer = httpPostJson(server.url("/hledat"), "ž");
    EXPECT_EQ(answer.status, 400);
    EXPECT_EQ(answer.body, "{\"popis\":\"ž\"}");
    EXPECT_FALSE(httpPostJson("http://127.0.0.1:1/", "").error.isEmpty());
}
