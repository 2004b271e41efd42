// A valuation is left open in the office, unlocked and continued at home.
#include "analysis/analyses.h"
#include "app/window/program_fixture.h"
#include "chapters/photoalbum.h"
#include "datacard/card.h"
#include "datacard/store/cardstore.h"
#include "foundation/files.h"
#include "portfolio/solar/current.h"
#include "toolkit/frame/commandids.h"
#include "valuation/conclusion.h"
#include "valuation/noise.h"
#include "valuation/open/openvaluation.h"
#include "views/valuation/valuationcommands.h"

#include <map>

using testing::AllOf;
using testing::HasSubstr;
using user::Answer;

class TakenOver : public ProgramFixture {
protected:
    TakenOver() { chooseFolders(); }

    static std::map<QString, QByteArray> contentOf(const QString &folder)
    {
        std::map<QString, QByteArray> files;
        WalkFolder(folder, Walk::FilesDeep, "*.*", [&](const QString &name, const QString &below) {
            ReadFileBytes(folder + '/' + below + '/' + name, files[below + '/' + name]);
        });
        return files;
    }
    static void writeAtHome(const QString &path, const QByteArray &bytes)
    {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    static std::shared_ptr<PhotoAlbum> album()
    {
        return PhotoAlbum::open(PhotoPlace::introduction(g_Posudek.folders.foto));
    }
};

TEST_F(TakenOver, WhatWasChangedInTheOfficeIsInACopyAndNowhereElse)
{
    Program program;
    startWithNewValuation(program);
    chooseInNextDialog("house_with_garden.xml", SAMPLES_DIR);
    user.willAnswer({Answer::Yes});
    ASSERT_TRUE(command(program, ID_POSUDEK_LV_XML));
    album()->insertClip(QImage(80, 60, QImage::Format_RGB32));
    ASSERT_TRUE(command(program, ID_POSUDEK_SAVE_LOCAL));
    user.heard.clear();

    const QString root = g_Posudek.folders.root;
    writeAtHome(root + "/lock.txt", "DOMA\\novak");
    writeAtHome(root + "/Hluk.xml", "<Hluk><Prohlidka>doma</Prohlidka></Hluk>");
    const auto atHome = contentOf(root);

    g_Posudek.zaver->komentar = "kancelář";
    g_Posudek.zaver->changed = true;
    EXPECT_FALSE(g_Posudek.Save(*g_Posudek.zaver));
    DKartaStavba &card = g_DKarty.list<DKartaStavba>(false)[0];
    card.Popis = "kancelář";
    card.changed = true;
    g_DKarty.saveInBackground();
    const QUuid comparable = g_Analyzy.PI.add({.cena_m2 = 4711}).id();
    album()->setCaption(0, "kancelář");
    EXPECT_FALSE(album()->save());
    QDir().mkpath(g_Posudek.folders.solar);
    g_SolarNem.path = g_Posudek.folders.solar + "/1.xml";
    g_SolarNem.changed = true;

    for (int tries = 0; g_Posudek.isOpen() && tries < 500; ++tries) // it is noticed by itself
        QTest::qWait(10);
    EXPECT_FALSE(g_Posudek.isOpen() || program.shell().hasValuation());
    EXPECT_EQ(contentOf(root), atHome);
    ASSERT_EQ(user.heard.size(), 1);
    EXPECT_THAT(user.heard[0].toStdString(), AllOf(HasSubstr("DOMA\\novak"), HasSubstr("Dům - změny z ")));

    const QFileInfo copy(user.heard[0].section('\n', -1));
    PosudekBase identity;
    identity.id = copy.fileName().section('_', 0, 0).toULongLong();
    identity.rok = quint32(copy.fileName().section('_', 1, 1).section('-', 0, 0).toUInt());
    identity.nazev = user.heard[0].section("\r\n", -2, -2).section(' ', 1);
    ASSERT_TRUE(g_Posudek.Open(identity, "OCENENI"));
    EXPECT_EQ(g_Posudek.zaver->komentar, "kancelář");
    EXPECT_EQ(g_Posudek.hluk->Prohlidka, "doma");
    EXPECT_EQ(g_DKarty.list<DKartaStavba>(false)[0].Popis, "kancelář");
    EXPECT_TRUE(g_Analyzy.PI.find(comparable));
    EXPECT_EQ(album()->photo(0).text, "kancelář");
    EXPECT_TRUE(QFile::exists(g_Posudek.folders.solar + "/1.xml"));
    g_Posudek.Close();
}

TEST_F(TakenOver, WhoseChangesFitNowhereKeepsThemOrGivesThemUp)
{
    Program program;
    startWithNewValuation(program);
    const QString root = g_Posudek.folders.root;
    writeAtHome(root + "/lock.txt", "DOMA\\novak");
    writeAtHome(root + "/Hluk.xml", "<Hluk><Prohlidka>doma</Prohlidka></Hluk>");
    ASSERT_TRUE(QFile::link(root + "/nowhere", root + "/PODKLADY/link")); // can't be copied
    g_Posudek.zaver->changed = true;
    user.heard.clear();

    ASSERT_TRUE(command(program, ID_POSUDEK_SAVE_LOCAL));
    EXPECT_TRUE(g_Posudek.isOpen());
    ASSERT_EQ(user.heard.size(), 2);
    EXPECT_THAT(user.heard[1].toStdString(), AllOf(HasSubstr("DOMA\\novak"), HasSubstr("zůstává otevřené")));

    user.willAnswer({Answer::Yes, Answer::No});
    ASSERT_TRUE(command(program, ID_POSUDEK_CLOSE));
    EXPECT_TRUE(g_Posudek.isOpen());
    user.willAnswer({Answer::Yes, Answer::Yes});
    ASSERT_TRUE(command(program, ID_POSUDEK_CLOSE));
    EXPECT_FALSE(g_Posudek.isOpen() || program.shell().hasValuation());
}
