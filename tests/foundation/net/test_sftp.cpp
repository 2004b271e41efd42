#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/net/sftp.h"
#include "support/full_disk.h"
#include "support/sftp_server.h"

#include <QDir>
#include <QFile>

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::StartsWith;

class Sftp : public testing::Test {
protected:
    static void SetUpTestSuite() { server = std::make_unique<SftpServer>(); }
    static void TearDownTestSuite() { server.reset(); }

    static std::string errorText(const SFtpClient &client)
    {
        QString text;
        client.FormatErrorText(text);
        return text.toStdString();
    }
    static QDateTime modified(const QString &path) { return QFileInfo(path).lastModified(); }

    static std::unique_ptr<SftpServer> server;
    QTemporaryDir folder;
};
std::unique_ptr<SftpServer> Sftp::server;

TEST_F(Sftp, FilesTravelWithTheirTimes)
{
    const QString there = folder.filePath("tam.bin"), back = folder.filePath("zpět.bin");
    const QByteArray content = QByteArray("\0\r\nž", 5).repeated(200000);
    ASSERT_TRUE(writeFileSafely(there, content));
    const QDateTime summer(QDate(2021, 7, 1), QTime(12, 30, 15));
    QFile file(there);
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(summer, QFileDevice::FileModificationTime));
    file.close();

    int last = -1;
    SFtpClient client({.progress = [&](int percent, qint64) { last = percent; }});
    ASSERT_EQ(client.Connect(server->settings), 0) << errorText(client);
    const QString remoteFolder = "Složka č. 1 \"x\" 100%", remote = remoteFolder + "/a #b?.bin";
    EXPECT_TRUE(client.createFolder("/" + remoteFolder));
    EXPECT_FALSE(client.createFolder("/" + remoteFolder));
    const QString backslashes = QString("/" + remote).replace('/', '\\');
    ASSERT_EQ(client.UploadFile(there, backslashes), 0) << errorText(client);
    EXPECT_EQ(last, 100);
    EXPECT_EQ(modified(server->root.filePath(remote)), summer);
    EXPECT_EQ(client.fileTime("/" + remote), summer);
    ASSERT_EQ(client.DownloadFile(back, backslashes), 0) << errorText(client);
    EXPECT_EQ(modified(back), summer);
    QByteArray bytes = "old";
    EXPECT_EQ(client.ReadFile("/" + remote, bytes), 0);
    EXPECT_TRUE(bytes == content);
    EXPECT_EQ(ReadFileBytes(back, bytes), 0);
    EXPECT_TRUE(bytes == content);
}

TEST_F(Sftp, NoLoginIsTriedAtAnUnknownServerOrWithoutAPassword)
{
    SftpServer server;
    SFTPConfigFile settings = server.settings;
    const QString own = settings.SFTP_FINGERPRINT;
    for (const QString &expected : {QString(), own.toLower()}) {
        settings.SFTP_FINGERPRINT = expected;
        SFtpClient client;
        EXPECT_EQ(client.Connect(settings), SFtpClient::FingerprintDiffers);
        QString text;
        client.FormatErrorText(text, "Nadpis", true);
        EXPECT_EQ(text, QString("Nadpis\r\n\r\n(text chyby lze zkopírovat  CTRL-C  CTRL-V )\r\n\r\n"
                                "Nesouhlasí otisk serveru  127.0.0.1:%1\r\n(požadován \"%2\",  hlášen \"%3\")\r\n\r\n")
                            .arg(settings.SFTP_PORT)
                            .arg(expected, own));
    }
    settings = server.settings;
    settings.SFTP_PASSW = ""; // servers shut out whoever tries again and again
    SFtpClient client;
    folders().own = "/home/jana/settings";
    EXPECT_EQ(client.Connect(settings), SFtpClient::LoginFailed);
    folders() = {};
    EXPECT_THAT(errorText(client), HasSubstr("/home/jana/settings/Config_Secrets.xml")); // where to put it
    EXPECT_EQ(server.passwordsSent(), 0);
    EXPECT_EQ(SFtpClient().Connect(server.settings), 0);
    EXPECT_EQ(server.passwordsSent(), 1);
}

TEST_F(Sftp, FailuresTellWhatHappened)
{
    SFtpClient client;
    SFTPConfigFile wrong = server->settings;
    wrong.SFTP_LOGIN = "nikdo";
    EXPECT_EQ(client.Connect(wrong), SFtpClient::LoginFailed);
    EXPECT_THAT(errorText(client), StartsWith("Chyba přihlášení na server  127.0.0.1:"));

    ASSERT_EQ(client.Connect(server->settings), 0);
    EXPECT_EQ(client.state(), 0);
    const QString local = folder.filePath("a");
    ASSERT_TRUE(writeFileSafely(local, "starý"));
    EXPECT_EQ(client.DownloadFile(local, "\\není"), SFtpClient::DownloadFailed);
    EXPECT_THAT(errorText(client), StartsWith("Nelze stáhnout soubor  /není -> " + local.toStdString() + "\r\n\r\n"));
    EXPECT_THAT(errorText(client), testing::Not(HasSubstr(SftpServer::password)));
    QByteArray bytes;
    EXPECT_EQ(ReadFileBytes(local, bytes), 0);
    EXPECT_EQ(bytes, "starý");
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("a"));
    ASSERT_TRUE(writeFileSafely(server->root.filePath("velký"), QByteArray(100'000, 'x')));
    {
        const FullDisk full;
        EXPECT_EQ(client.DownloadFile(local, "/velký"), SFtpClient::DownloadFailed);
    }
    EXPECT_THAT(errorText(client), HasSubstr("File too large"));
    EXPECT_EQ(client.ReadFile("/není", bytes), 1);
    EXPECT_EQ(client.UploadFile(local, "/není/a"), 1);
    EXPECT_EQ(client.state(), SFtpClient::UploadFailed);
    EXPECT_EQ(client.UploadFile(folder.filePath("b"), "/b"), 1);
    EXPECT_FALSE(client.fileTime("/není").isValid());

    SFtpClient nobody;
    EXPECT_EQ(nobody.ReadFile("/a", bytes), 1);
    wrong.SFTP_PORT = 1;
    EXPECT_EQ(nobody.Connect(wrong), SFtpClient::ConnectionFailed);
    EXPECT_THAT(errorText(nobody), StartsWith("Chyba připojení k serveru  127.0.0.1:1\r\n\r\n"));
}

TEST_F(Sftp, AStoppedTransferEndsAtOnceAndLeavesNoFile)
{
    SftpServer lost;
    ASSERT_TRUE(writeFileSafely(lost.root.filePath("velký"), QByteArray(50'000'000, 'x')));
    std::atomic<int> stop = 0;
    SFtpClient client({.stop = &stop, .progress = [&](int, qint64) {
                           lost.freeze();
                           stop = 1;
                       }});
    ASSERT_EQ(client.Connect(lost.settings), 0);
    EXPECT_EQ(client.DownloadFile(folder.filePath("velký"), "/velký"), SFtpClient::DownloadFailed);
    EXPECT_TRUE(QDir(folder.path()).isEmpty());
}
