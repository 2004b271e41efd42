// Sample data from the maker's server, and what the user already has.
#include "foundation/job.h"
#include "server/update/samples.h"
#include "support/price_samples.h"
#include "support/sftp_server.h"
#include "support/test_files.h"

using testing::HasSubstr;
using testing::Not;

namespace {

constexpr char password[] = "0123456789abcdef";

class Samples : public testing::Test {
protected:
    Samples()
    {
        services().programServer = server.settings;
        folders().data = place.filePath("DATA");
        folders().temp = place.filePath("temp");
        QDir().mkpath(folders().data);
        QDir(server.root.path()).mkdir("UPDATE");
    }
    ~Samples() override { services() = {}; }

    QString onServer(const SampleArchive &samples) const { return server.root.filePath("UPDATE/") + samples.file; }
    std::string fetch(const SampleArchive &samples, const std::optional<QString> &typed = {})
    {
        Progress2 job;
        fetchSamples(samples, typed, job);
        isDone = job.result == 0;
        EXPECT_FALSE(FileExists(folders().temp + "/*.zip"));
        return job.log().toStdString();
    }

    SftpServer server;
    const QTemporaryDir place;
    const PriceFolders prices; // last, since it gives the program its folders back
    bool isDone = false;
};

} // namespace

TEST_F(Samples, LeaveTheUsersOwnValuationsAlone)
{
    const QString valuations = folders().data + "/TEST/2024/";
    writeZip(onServer(sampleValuations), {{"TEST/popis.txt", "samples"},
                                          {"TEST/2024/11_2024-1-0_Byt/", {}},
                                          {"TEST/2024/11_2024-1-0_Byt/11.xml", "flat"},
                                          {"TEST\\2024\\12_2024-2-0_Dum\\12.xml", "house"},
                                          {"Test\\2024\\12_2024-2-0_DUM\\DKARTY\\1.xml", "card"}});
    EXPECT_THAT(fetch(sampleValuations), HasSubstr("Uloženo celkem 4 souborů."));
    ASSERT_TRUE(isDone);

    // He works on one of them and deletes a card; the other goes altogether.
    fileWith(valuations + "12_2024-2-0_Dum/12.xml", "my house");
    QFile::remove(valuations + "12_2024-2-0_Dum/DKARTY/1.xml");
    QDir(valuations + "11_2024-1-0_Byt").removeRecursively();
    EXPECT_THAT(fetch(sampleValuations), HasSubstr("které už máte: 3"));
    EXPECT_TRUE(isDone);
    EXPECT_EQ(bytesOf(valuations + "12_2024-2-0_Dum/12.xml"), "my house");
    EXPECT_FALSE(FileExists(valuations + "12_2024-2-0_Dum/DKARTY/1.xml"));
    EXPECT_EQ(bytesOf(valuations + "11_2024-1-0_Byt/11.xml"), "flat");

    // What can't be written whole is not left in halves.
    writeZip(onServer(sampleValuations),
             {{"Test/2024/13_2024-3-0_Les/13.xml", "forest"}, {"Test/2024/13_2024-3-0_Les/13.xml/1.xml", "card"}});
    EXPECT_THAT(fetch(sampleValuations), HasSubstr("Chyba při rozbalování zipu.\r\nNelze zapsat soubor"));
    EXPECT_FALSE(isDone);
    EXPECT_FALSE(FileExists(valuations + "13_2024-3-0_Les"));
}

TEST_F(Samples, PricesComeWithTheirPasswordAndReplaceNoBoughtOnes)
{
    constexpr PriceMonths bought = {732630, 2020, 11, 12}, autumn = {732630, 2020, 9, 10},
                          whole = {732630, 2020, 9, 12};
    const auto nameOf = [](const PriceMonths &months) { return cacheFilePath(months, 7).mid(folders().kn.size() + 1); };
    cacheInventedSales(bought, 3);
    writeZip(onServer(chosenPrices), {{nameOf(autumn), "sales"}, {nameOf(whole), "sales twice"}}, password);

    struct Case {
        std::optional<QString> typed;
        const char *log;
        int logins;
    };
    const Case refused[] = {
        {{}, "CHYBA - Nezadané heslo\r\n", 0},
        {"0123456789abcde", "CHYBA - špatné heslo\r\n", 0},
        {"0123456789abcdeF", "Chyba při rozbalování zipu.\r\nPravděpodobně špatné/neplatné heslo.\r\n", 1},
    };
    for (const Case &attempt : refused) {
        SCOPED_TRACE(attempt.log);
        EXPECT_THAT(fetch(chosenPrices, attempt.typed), HasSubstr(attempt.log));
        EXPECT_FALSE(isDone);
        EXPECT_EQ(server.passwordsSent(), attempt.logins);
        EXPECT_FALSE(FileExists(cacheFilePath(autumn, 7)));
    }

    EXPECT_THAT(fetch(chosenPrices, password), HasSubstr("Uloženo celkem 1 souborů."));
    EXPECT_TRUE(isDone);
    EXPECT_EQ(bytesOf(cacheFilePath(autumn, 7)), "sales");
    EXPECT_FALSE(FileExists(cacheFilePath(whole, 7))) << "its last months were bought";
    EXPECT_EQ(countedRecords(*placeOfTerritory(732630)->district), 10u);
}

TEST_F(Samples, WhatGoesWrongStandsInTheLog)
{
    EXPECT_THAT(fetch(samplePrices), HasSubstr("Chyba stahování (-2)\r\nNelze stáhnout soubor"));
    EXPECT_FALSE(isDone);
    fileWith(onServer(samplePrices), "<html>");
    EXPECT_THAT(fetch(samplePrices), HasSubstr("Nelze otevřít zip soubor.\r\n"));
    writeZip(onServer(samplePrices), {{"CENY_ZP/a.xml", "1"}, {"../DATA/OCENENI/popis.txt", "2"}});
    EXPECT_THAT(fetch(samplePrices), HasSubstr("mimo adresář"));
    EXPECT_FALSE(FileExists(folders().kn + "/CENY_ZP/a.xml"));
    services().programServer.SFTP_PORT = 1;
    EXPECT_THAT(fetch(samplePrices), HasSubstr("Chyba stahování (-1)\r\nChyba připojení k serveru"));
    EXPECT_FALSE(isDone);
}
