// Which set-ups of new versions the program takes.
#include "server/update/programupdate.h"
#include "server/update/releasekey.h"
#include "support/own_home.h"
#include "support/sftp_server.h"
#include "support/test_files.h"
#include "support/test_maker.h"

#include <QCoreApplication>

using testing::HasSubstr;

namespace {

class Setups : public testing::Test {
protected:
    Setups()
    {
        services().programServer = server.settings;
        services().updateChannel = 3;
        QCoreApplication::setApplicationVersion("1.53.0409");
    }
    ~Setups() override { services() = {}; }

    QString remote(const QString &name) const { return server.root.filePath("UPDATE/3/" + name); }
    void release(const QByteArray &version, const QByteArray &package) const
    {
        maker.release(server.root.filePath("UPDATE/3"), version, package);
    }
    int download()
    {
        error.clear();
        return DownloadUpdateSetup({1, 53, 410}, setup, {}, &error);
    }
    QStringList downloads() const { return QDir(home.filePath("Downloads")).entryList(QDir::Files | QDir::Hidden); }

    SftpServer server;
    TestMaker maker;
    const OwnHome home;
    DownloadedSetup setup;
    QString error;
};

} // namespace

TEST_F(Setups, AnyOtherVersionOnTheServerCounts)
{
    QVersionNumber offered;
    EXPECT_EQ(CheckForUpdate(offered), NotRead) << "no such file";

    struct Case {
        const char *text;
        int answer;
        QVersionNumber version;
    };
    const Case cases[] = {
        {"1.53.409", UpToDate, {1, 53, 409}},
        {"1.53.0409\r\n", UpToDate, {1, 53, 409}},
        {"\xEF\xBB\xBF"
         "1.53.410",
         HasUpdate,
         {1, 53, 410}},
        {"1.52.999", HasUpdate, {1, 52, 999}},
        {"1.53", HasUpdate, {1, 53, 0}},
        {"2", HasUpdate, {2, 0, 0}},
        {"", NotRead, {}},
        {"<html>1.53.410", NotRead, {}},
    };
    for (const Case &expected : cases) {
        SCOPED_TRACE(expected.text);
        fileWith(remote("ver.txt"), expected.text);
        EXPECT_EQ(CheckForUpdate(offered), expected.answer);
        EXPECT_EQ(offered, expected.version);
    }

    services().programServer.SFTP_PORT = 1;
    EXPECT_EQ(CheckForUpdate(offered), NoConnection);
    EXPECT_EQ(download(), NoConnection);
}

TEST_F(Setups, OnlyTheMakersOwnForThisComputerAndVersionIsTaken)
{
    const QByteArray version = "1.53.410", package = "the new program", good = maker.promise(3, version, package);
    const auto signedBy = [](const TestMaker &signer, const QByteArray &promise) {
        return std::pair(promise, signer.sign(promise));
    };
    const auto signedWith = [&](const QByteArray &from, const QByteArray &to) {
        return signedBy(maker, QByteArray(good).replace(from, to));
    };
    const QByteArray trusted = releaseKey();
    const TestMaker stranger;
    releaseKey() = trusted;

    struct Case {
        const char *what, *reason;
        std::pair<QByteArray, QByteArray> release;
        QByteArray package;
    };
    const Case cases[] = {
        {"unsigned", "není podepsána", {good, {}}, package},
        {"signed by another", "není podepsána", {good, stranger.sign(good)}, package},
        {"changed after it was signed", "není podepsána", {good + ' ', maker.sign(good)}, package},
        {"an old release posing as new", "jiné verze", signedWith("1.53.410", "1.53.408"), package},
        {"of another channel", "jiný kanál (0)", signedWith("channel=3", "channel=0"), package},
        {"without a channel", "jiné verze", signedWith("channel=3\n", ""), package},
        {"for another computer", "jiný druh počítače (mips)",
         signedWith(QSysInfo::buildCpuArchitecture().toLatin1(), "mips"), package},
        {"a promise of something else", "jiné verze", signedBy(maker, "hello"), package},
        {"another set-up", "poškozená", signedBy(maker, good), "a worm"},
        {"half a set-up", "poškozená", signedBy(maker, good), package.left(5)},
    };
    for (const Case &refused : cases) {
        SCOPED_TRACE(refused.what);
        release(version, refused.package);
        fileWith(remote("MerixCORE_setup.release"), refused.release.first);
        fileWith(remote("MerixCORE_setup.release.sig"), refused.release.second);
        EXPECT_EQ(download(), NotRead);
        EXPECT_THAT(error.toStdString(), HasSubstr(refused.reason));
        EXPECT_TRUE(downloads().isEmpty());
        EXPECT_TRUE(setup.path.isEmpty());
    }

    release("1.52.1", package);
    EXPECT_EQ(download(), NotRead) << "the user has agreed to another version";

    const QString neighbour = fileWith(home.filePath("letter.txt"), "dear ...");
    QFile::link(neighbour, home.filePath("Downloads/MerixCORE_setup.deb"));
    release(version, package);
    EXPECT_EQ(download(), Downloaded) << error.toStdString();
    EXPECT_EQ(bytesOf(neighbour), "dear ...");
    EXPECT_EQ(setup.path, home.filePath("Downloads/MerixCORE_setup.deb"));
    EXPECT_EQ(bytesOf(setup.path), package);
    EXPECT_TRUE(setup.isUnchanged());
    fileWith(setup.path, "a worm");
    EXPECT_FALSE(setup.isUnchanged());

    releaseKey().clear();
    server.passwordsSent();
    EXPECT_EQ(download(), NotRead);
    EXPECT_THAT(error.toStdString(), HasSubstr("neobsahuje klíč výrobce"));
    EXPECT_EQ(server.passwordsSent(), 0);
}
