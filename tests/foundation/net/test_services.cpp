#include "foundation/files.h"
#include "foundation/net/services.h"
#include "support/test_program.h"
#include "support/test_user.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <gmock/gmock.h>

TEST(Services, PasswordsStandInAFileOfTheUsersOwn)
{
    TestUser user;
    QTemporaryDir shared, own;
    Services services;
    services.load(shared.path(), own.path());
    EXPECT_TRUE(services.dataServer.SFTP_SERVER.isEmpty());
    EXPECT_EQ(services.companyRegister, "https://ares.gov.cz");

    const QString servers = shared.filePath("Config_Services.xml"), secrets = own.filePath("Config_Secrets.xml");
    ASSERT_TRUE(writeFileSafely(servers,
                                "<Services><DataServer><SFTP_SERVER>data.example.cz</SFTP_SERVER>"
                                "<SFTP_PORT>2222</SFTP_PORT><SFTP_PASSW>00</SFTP_PASSW></DataServer></Services>"));
    ASSERT_TRUE(writeFileSafely(secrets,
                                "<Secrets><Key>000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f</Key>"
                                "<Vector>f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff</Vector>"
                                "<DataServer>b578949a80b5e06eb5830e84a8c606e9</DataServer></Secrets>"));
    services.load(shared.path(), own.path());
    EXPECT_EQ(services.dataServer.SFTP_SERVER, "data.example.cz");
    EXPECT_EQ(services.dataServer.SFTP_PORT, 2222u);
    EXPECT_EQ(services.dataServer.DecryptPassword(), "tajné heslo");
    EXPECT_FALSE(QFile::permissions(secrets) & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_TRUE(user.heard.isEmpty());

    SFTPConfigFile wrongKey = services.dataServer;
    wrongKey.passwordVector = "";
    EXPECT_EQ(wrongKey.DecryptPassword(), "");

    ASSERT_TRUE(writeFileSafely(servers, "<Services><DataServer>"));
    services.load(shared.path(), own.path());
    EXPECT_EQ(user.heard.size(), 1);
}

TEST(Services, WhatAUsersFolderLacksTheOfficeMayHave)
{
    QTemporaryDir program, own;
    const TestProgram started(program.path());
    QDir(program.path()).mkdir("CFG");
    ASSERT_TRUE(writeFileSafely(program.filePath("CFG/Config_Services.xml"),
                                "<Services><SupportMail>podpora@kancelar.cz</SupportMail></Services>"));
    Services services;
    services.load(own.path(), own.path());
    EXPECT_EQ(services.supportMail, "podpora@kancelar.cz");
    ASSERT_TRUE(writeFileSafely(own.filePath("Config_Services.xml"), "<Services/>"));
    services.load(own.path(), own.path());
    EXPECT_TRUE(services.supportMail.isEmpty());
}
