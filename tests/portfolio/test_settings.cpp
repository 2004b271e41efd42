#include "foundation/files.h"
#include "foundation/net/services.h"
#include "portfolio/connectionstring.h"

#include <QTemporaryDir>

#include <gmock/gmock.h>

TEST(DatabaseSettings, PreferTheSecretPasswordToThePlainOne)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("Config_ExtDB.xml");
    writeFileSafely(path, "<DBConfig><Pledra><SQL_SERVER>" + QByteArray(90, 's')
                              + "</SQL_SERVER><SQL_PASSWORD>staré</SQL_PASSWORD></Pledra>"
                                "<Lumexa><SQL_DB>rev</SQL_DB><SQL_PASSWORD>staré</SQL_PASSWORD></Lumexa></DBConfig>");
    writeFileSafely(folder.filePath("Config_Secrets.xml"),
                    "<Secrets><Key>000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f</Key>"
                    "<Vector>f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff</Vector>"
                    "<Lumexa>b578949a80b5e06eb5830e84a8c606e9</Lumexa></Secrets>");
    Services secrets;
    secrets.load(folder.path(), folder.path());

    ConfigDB settings;
    settings.load(path, secrets);
    EXPECT_EQ(*settings.Pledra.SQL_SERVER, QString(79, 's'));
    EXPECT_EQ(*settings.Pledra.SQL_PASSWORD, "staré");
    EXPECT_EQ(*settings.Lumexa.SQL_DB, "rev");
    EXPECT_EQ(*settings.Lumexa.SQL_PASSWORD, "tajné heslo");

    writeFileSafely(path, "<Jiny><Pledra><SQL_DB>zastavy</SQL_DB></Pledra></Jiny>");
    settings.load(path, {});
    EXPECT_TRUE(sameFields(settings, ConfigDB()));
}

TEST(DatabaseSettings, CannotAddKeywordsToTheConnectionString)
{
    const QString freeTds = "Driver=FreeTDS;%1ClientCharset=UTF-8;";
    const struct {
        ConfigDB1 settings;
        std::optional<QString> text;
    } cases[] = {
        {{"", "sql\\A", "db", "", "x"}, freeTds.arg("Server=sql\\A;Database=db;Trusted_Connection=yes;")},
        {{"", "tcp:sql,1444", "db", "eva", ""}, freeTds.arg("Server=sql,1444;Database=db;Uid=eva;Pwd=;")},
        {{"", "sql", "db;Uid=sa", "eva", "{a}b"}, freeTds.arg("Server=sql;Database={db;Uid=sa};Uid=eva;Pwd={{a}b};")},
        {{"", "sql", "db", "eva", "a};Encryption=off"}, {}},
        {{"", "sql", "db", "eva", "a};b", "ODBC Driver"},
         "Driver={ODBC Driver};Server=sql;Database=db;Uid=eva;Pwd={a}};b};"},
        {{"", "sql", "db", "eva", "x", "ODBC", "/ca.pem"},
         "Driver=ODBC;Server=sql;Database=db;Uid=eva;Pwd=x;Encrypt=yes;"},
        {{"", "sql", "db", "eva", "x", "FreeTDS", "/ca.pem"},
         freeTds.arg("Servername=checked;Database=db;Uid=eva;Pwd=x;") + "Encryption=require;"},
    };
    for (const auto &[settings, text] : cases)
        EXPECT_EQ(connectionString(settings), text);

    EXPECT_EQ(freeTdsConfiguration({.SQL_SERVER = "sql\\A"}), "");
    EXPECT_EQ(freeTdsConfiguration({.SQL_SERVER = "sql\\A", .SQL_CA_FILE = "/ca.pem"}),
              "[checked]\nhost = sql\ninstance = A\nca file = /ca.pem\ncheck certificate hostname = yes\n");
    EXPECT_EQ(freeTdsConfiguration({.SQL_SERVER = "sql\\A,1444", .SQL_CA_FILE = "/ca\n.pem"}),
              "[checked]\nhost = sql\nport = 1444\nca file = /ca.pem\ncheck certificate hostname = yes\n");
}
