#include "foundation/files.h"
#include "support/http_server.h"
#include "uncalled/helpers.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

TEST(Helpers, FormulasThatCannotBeWorkedOutAreZero)
{
    EXPECT_DOUBLE_EQ(EvaluateFormula("12,5*3+4.2"), 41.7);
    EXPECT_EQ(EvaluateFormula("1/0"), 0);
}

static HttpServer::Reply reply(const QByteArray &, const QByteArray &path, const QByteArray &)
{
    if (path == "/moved")
        return {200, "kůň"};
    if (path == "/elsewhere")
        return {307, "", "Location: /moved\r\n"};
    if (path == "/cut")
        return {.body = "half of it is lost", .cut = true};
    return {404};
}

TEST(Helpers, OnlyAGoodAnswerReplacesAFile)
{
    const HttpServer server(reply);
    const QTemporaryDir folder;
    const QString path = folder.filePath("x");
    EXPECT_EQ(HttpDownloadFile({server.url("/elsewhere")}, path), 0);
    EXPECT_EQ(HttpDownloadFile({server.url("/x")}, path), 404);
    EXPECT_EQ(HttpDownloadFile({server.url("/cut")}, path), -1);
    QByteArray bytes;
    ReadFileBytes(path, bytes);
    EXPECT_EQ(bytes, "kůň");
    EXPECT_EQ(fileNames(folder.path(), "*").size(), 1);
}
