// Updates, sample data and the maker's pages in the main window.
#include "server/update/releasekey.h"
#include "support/commands.h"
#include "support/own_home.h"
#include "support/own_settings.h"
#include "support/price_samples.h"
#include "support/sftp_server.h"
#include "support/test_desktop.h"
#include "support/test_files.h"
#include "support/test_frame.h"
#include "support/test_maker.h"
#include "support/test_program.h"
#include "support/test_user.h"
#include "toolkit/grid/grid.h"
#include "views/server/installupdates.h"
#include "views/valuation/valuationlistview.h"

#include <QSignalSpy>
#include <QTest>

using testing::AllOf;
using testing::HasSubstr;
using user::Answer;

namespace {

class Updates : public testing::Test, public TestFrame {
protected:
    Updates()
    {
        services().programServer = server.settings;
        // An administrator who always agrees.
        QFile::setPermissions(fileWith(home.filePath("bin/pkexec"), "#!/bin/sh\n"
                                                                    "(cat /proc/$PPID/comm; echo \"$*\") > ~/asked\n"
                                                                    "mv ~/asked ~/installed\n"),
                              QFile::ReadOwner | QFile::ExeOwner);
        qputenv("PATH", (home.filePath("bin:") + path).toLocal8Bit());
        QCoreApplication::setApplicationVersion("1.53.0409");
        installUpdates(shell);
        shell.SetMode(FrameMode::NoValuation);
    }
    ~Updates() override
    {
        services() = {};
        qputenv("PATH", path);
    }

    void release(const QByteArray &version) const
    {
        maker.release(server.root.filePath("UPDATE/0"), version, "the new program");
    }
    CommandState state(CommandId id) { return commandIn(frame, id).state(); }
    std::string lastHeard() const { return user.heard.value(user.heard.size() - 1).toStdString(); }

    SftpServer server;
    TestMaker maker;
    TestUser user;
    const OwnHome home;
    const OwnSettings own;
    const QByteArray path = qgetenv("PATH");
    PriceFolders prices;

    QSignalSpy ends{&shell, &Shell::endRequested};
};

} // namespace

TEST_F(Updates, OneFoundAtTheStartWaitsForTheUserAndIsInstalledAtTheEnd)
{
    release("1.53.410");
    shell.SetMode(FrameMode::Valuation);
    shell.steps.startingWork.run();
    ASSERT_TRUE(QTest::qWaitFor([&] { return server.passwordsSent() == 1; }));
    QTest::qWait(2500);
    EXPECT_TRUE(user.heard.isEmpty()) << "he is at work";

    user.willAnswer({Answer::Yes});
    shell.SetMode(FrameMode::NoValuation);
    for (int letters = 0; letters < 12; ++letters) {
        QTest::keyClick(&frame, Qt::Key_A);
        QTest::qWait(200);
    }
    EXPECT_TRUE(user.heard.isEmpty()) << "he is typing";
    ASSERT_TRUE(QTest::qWaitFor([&] { return ends.count() == 1; }));
    EXPECT_THAT(lastHeard(), HasSubstr("verze 1.53.410\r\n"));
    QString question;
    shell.steps.askingToEnd.run(question);
    EXPECT_EQ(question, "\r\n\r\nBude spuštěna stažená aktualizace programu.");

    const TestProgram installed("/opt/MerixCORE");
    shell.steps.ending.run();
    ASSERT_TRUE(QTest::qWaitFor([&] { return FileExists(home.filePath("installed")); }));
    const QByteArray promise = maker.promise(0, "1.53.410", "the new program");
    EXPECT_EQ(bytesOf(home.filePath("installed")),
              "setsid\n/opt/MerixCORE/MerixUpdate " + home.filePath("Downloads/MerixCORE_setup.deb").toUtf8() + ' '
                  + promise.toBase64() + ' ' + maker.sign(promise).toBase64() + '\n');
    EXPECT_EQ(user.heard.size(), 1);

    commands.run(ID_UVOD_UPDATE);
    EXPECT_THAT(lastHeard(), HasSubstr("minulá instalace se nedokončila")) << "this is still the old version";
}

TEST_F(Updates, WhatBecameAnotherFileOrCannotBeInstalledIsNotStarted)
{
    const auto update = [&] {
        release("1.53.410");
        user.willAnswer({Answer::Yes});
        commands.run(ID_UVOD_UPDATE);
        return home.filePath("Downloads/MerixCORE_setup.deb");
    };
    const QString copy = update();
    shell.steps.ending.run();
    EXPECT_THAT(lastHeard(), HasSubstr("Nainstalujte ji ze souboru\r\n\r\n" + copy.toStdString()));

    const TestProgram installed("/opt/MerixCORE");
    fileWith(update(), "a worm");
    shell.steps.ending.run();
    EXPECT_THAT(lastHeard(), HasSubstr("nebude spuštěna"));
    EXPECT_FALSE(FileExists(copy));
    shell.steps.ending.run();
    QTest::qWait(200);
    EXPECT_FALSE(FileExists(home.filePath("installed")));
}

TEST_F(Updates, TheCommandTellsWhatItFound)
{
    const auto check = [&] {
        commands.run(ID_UVOD_UPDATE);
        return lastHeard();
    };
    EXPECT_THAT(check(), HasSubstr("Nelze stáhnout informace o aktualizaci!"));
    release("1.53.409");
    EXPECT_EQ(check(), "Používáte aktuální verzi programu.");
    release("1.52.1");
    fileWith(server.root.filePath("UPDATE/0/MerixCORE_setup.deb"), "a worm");
    user.willAnswer({Answer::Yes});
    EXPECT_THAT(check(), AllOf(HasSubstr("verze 1.52.1\r\n"), HasSubstr("STARŠÍ než verze 1.53.409")));
    EXPECT_EQ(ends.count(), 0) << "its download failed";
    const QByteArray key = std::exchange(releaseKey(), {});
    EXPECT_THAT(check(), HasSubstr("neobsahuje klíč výrobce")) << "there is nothing to agree to";
    releaseKey() = key;

    server.passwordsSent();
    shell.SetMode(FrameMode::Valuation);
    EXPECT_THAT(check(), HasSubstr("nejdříve zavřete otevřené ocenění"));
    EXPECT_EQ(server.passwordsSent(), 0);
    shell.SetMode(FrameMode::NoValuation);
    services().programServer.SFTP_PORT = 1;
    EXPECT_THAT(check(), HasSubstr("Nelze se spojit s aktualizačním serverem!"));
    services().programServer = {};
    EXPECT_THAT(check(), HasSubstr("ProgramServer"));
}

TEST_F(Updates, SamplesShowInTheListOfValuations)
{
    QSettings settings;
    settings.setValue("POSUDKY_skupina", "TEST");
    settings.setValue("POSUDKY_rok", 2024);
    folders().data = home.filePath("DATA");
    folders().temp = home.filePath("temp");
    documents.add({.name = View_PosudekList::kind, .create = [](const QString &) { return new View_PosudekList; }});
    frame.show();
    const auto *list = documents.open(View_PosudekList::kind)->findChild<Grid *>();
    EXPECT_EQ(list->rowCount(), 0);

    writeZip(fileWith(server.root.filePath("UPDATE/DATA.zip"), "x"), {{"TEST/2024/11_2024-1-0_Byt/11.xml", "flat"}});
    EXPECT_TRUE(state(ID_UVOD_DOWN).enabled);
    user.willAnswer({Answer::Yes});
    commands.run(ID_UVOD_DOWN_DATA);
    EXPECT_EQ(list->rowCount(), 1);

    shell.SetMode(FrameMode::Valuation);
    EXPECT_FALSE(state(ID_UVOD_DOWN).enabled);
}

TEST_F(Updates, LinksNeedTheirSites)
{
    EXPECT_FALSE(state(ID_UVOD_WEB).enabled);
    EXPECT_THAT(state(ID_UVOD_WEB).whyNot.toStdString(), HasSubstr("MakerSite"));
    EXPECT_THAT(state(ID_UVOD_CHAT).whyNot.toStdString(), HasSubstr("SupportChat"));

    services().makerSite = "http://example.cz/";
    services().supportChat = "http://chat.example.cz";
    EXPECT_TRUE(state(ID_UVOD_WEB).enabled);
    EXPECT_TRUE(state(ID_UVOD_WEB).tip.isEmpty());
    TestDesktop desktop;
    commands.run(ID_UVOD_WEB);
    commands.run(ID_UVOD_CHAT);
    EXPECT_THAT(desktop.opened, testing::ElementsAre("http://example.cz/podpora", "http://chat.example.cz/MerixCORE"));
}
