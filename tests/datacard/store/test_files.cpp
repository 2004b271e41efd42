// Loading and saving the cards with their valuation.
#include "cardfiles.h"
#include "datacard/card.h"
#include "valuation/methodology.h"

#include <QCoreApplication>
#include <QDeadlineTimer>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

bool eventually(const std::function<bool()> &holds)
{
    const QDeadlineTimer deadline(std::chrono::minutes(2));
    while (!holds() && !deadline.hasExpired()) {
        QCoreApplication::processEvents();
        QThread::msleep(2);
    }
    return holds();
}

class BackgroundSaving : public CardFiles {
protected:
    // More than are written at once.
    static std::vector<PropertyKey> addManyCards()
    {
        std::vector<PropertyKey> added;
        for (quint64 id = 1; id <= 150; ++id) {
            added.push_back({.territory = 600016, .id = id});
            g_DKarty.Create<DKartaParcela>(keyOf(added.back()))->Popis = "první";
        }
        return added;
    }
};

} // namespace

TEST(CardFileNames, TellKindStateAndProperty)
{
    const auto right = CardFile::named("BPS_612952_18446744073709551615.xml");
    ASSERT_TRUE(right);
    EXPECT_EQ(right->kind, CardKind::BuildingRight);
    EXPECT_EQ(right->key, (CardKey{612952, ~0ull, true}));
    EXPECT_EQ(CardFile::named("J_1_2.xml")->kind, CardKind::Unit);
    for (const char *name : {"S_0_5.xml", "S_5_0.xml", "S_5.xml", "s_5_5.xml", "X_5_5.xml", "B_5_5.xml", "_5_5.xml",
                             "S_5_5 - kopie.xml", "S_5_5.xml.vadny_20260101_120000", "S_05_5.xml", ""})
        EXPECT_FALSE(CardFile::named(name)) << name;
}

TEST_F(CardFiles, ComeBackAsTheyWereSavedAndAreNotWrittenAgain)
{
    DKartaStavba &home = houseCard();
    home.NazevStavby = "Dům u lesa";
    home.Vymery.Ceny = {{category::Residential, 0, 41234.567}};
    for (const char *name : {"pokoj", "kuchyň"}) {
        DKarta_Vymera_Item &row = home.Vymery.Vymery.emplace_back();
        row.kategorie = category::Residential;
        row.nazev = name;
        row.vymera = 21.37;
    }
    home.Vymery.zap_plochy = false;
    home.Vymery.korekce_proc = 3.3;
    home.changed = true;
    fieldCard().PorovnavaciP.PlochaZ.cena_m2 = 31.777;
    g_Posudek.metodika->soucasna.Porovnavaci_poz = 1;
    g_Posudek.metodika->changed = true;
    notices::send(Notice::CardMethodsChanged);
    const double price = home.CenyRekap.Cena;
    ASSERT_GT(price, 1'700'000);
    ASSERT_TRUE(g_Posudek.Save());

    const QDateTime longAgo(QDate(2020, 1, 1), QTime(12, 0));
    ASSERT_EQ(files().size(), 6);
    for (const QString &name : files()) {
        QFile file(g_DKarty.folder + '/' + name);
        ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.setFileTime(longAgo, QFile::FileModificationTime));
    }
    reopen();
    EXPECT_EQ(houseCard().NazevStavby, "Dům u lesa");
    EXPECT_EQ(houseCard().Vymery.Vymery.at(0).nazev, "kuchyň");
    EXPECT_EQ(houseCard().CenyRekap.Cena, price);
    notices::send(Notice::CardMethodsChanged, Notice::CardDateChanged, Notice::CardsRecalculate);
    EXPECT_FALSE(std::ranges::any_of(g_DKarty.all(), &DKartaBase::changed));
    flatCard().changed = true;
    ASSERT_TRUE(g_Posudek.Save());
    for (const QString &name : files())
        EXPECT_EQ(QFileInfo(g_DKarty.folder + '/' + name).lastModified(), longAgo) << name.toStdString();
    EXPECT_THAT(user.heard, IsEmpty());

    g_Posudek.Close();
    EXPECT_THAT(g_DKarty.all(), IsEmpty());
}

TEST_F(CardFiles, DamagedAndObsoleteOnesAreNamedAndKept)
{
    const QString whole = textOf(pathOf("S", house)), cut = whole.left(whole.size() / 2);
    const PropertyKey other = {.territory = 600016, .id = 7};
    write(pathOf("S", house), cut);
    write(pathOf("S", other), "<Dopis/>");
    write(pathOf("P", other), "<DK_Parcela><DK_Version>100</DK_Version></DK_Parcela>");
    write(pathOf("J", other), "<DK_Jednotka><Nazev>bez verze</Nazev></DK_Jednotka>");
    write(pathOf("BPS", other), "<DK_Jednotka><KU>1</KU><IdKN>2</IdKN><DK_Version>102</DK_Version></DK_Jednotka>");
    write(pathOf("BS", other), "<DK_Stavba><DK_Version>101</DK_Version></DK_Stavba>");
    block(pathOf("BJ", other));
    QString log;
    const JobRunner before = installJobRunner([&log](const JobWindow &, Progress2 &progress, const JobTask &task) {
        task(progress);
        log = progress.log();
    });
    reopen();
    installJobRunner(before);

    const QString failures = log.section("HOTOVO", 1);
    EXPECT_EQ(failures.count("SELHALO načtení datové karty"), 5);
    for (const QString &path :
         {pathOf("S", house), pathOf("S", other), pathOf("P", other), pathOf("J", other), pathOf("BJ", other)})
        EXPECT_TRUE(failures.contains(path)) << path.toStdString();
    const auto aside = [](const QString &pattern) {
        return textOf(g_DKarty.folder + '/' + files(pattern + ".vadny_*").value(0));
    };
    EXPECT_EQ(files("*.vadny_*").size(), 4);
    EXPECT_EQ(aside("S_*_" + QString::number(house.id) + ".xml"), cut);
    EXPECT_EQ(textOf(pathOf("S", house)), whole);
    EXPECT_EQ(aside("S_*_7.xml"), "<Dopis/>");
    EXPECT_THAT(files("*_7.xml"), ElementsAre("BPS_600016_7.xml", "BS_600016_7.xml"));
    EXPECT_TRUE(QFileInfo::exists(pathOf("BJ", other))) << "it couldn't be opened";
    EXPECT_FALSE(g_DKarty.find(keyOf(other)));
    EXPECT_EQ(card<DKartaPS>(other, true).IdKN, 7u);
    EXPECT_TRUE(card<DKartaPS>(other, true).isFuture());
    EXPECT_FALSE(card<DKartaPS>(other, true).inSubject);
    EXPECT_FALSE(card<DKartaStavba>(other, true).Provedeni.Konstrukce.empty());
}

TEST_F(CardFiles, TheirNamesTellWhatTheyValueWhateverStandsInThem)
{
    const PropertyKey planned = field;
    write(pathOf("BJ", planned), "<DK_Jednotka><DK_Version>101</DK_Version><DK_Typ>1</DK_Typ><Jednotka_Popis>"
                                 "<Popis>podkroví</Popis></Jednotka_Popis></DK_Jednotka>");
    const QString flatFile = textOf(pathOf("J", flat));
    write(pathOf("J", flat), QString(flatFile).remove("<DK_Typ>20</DK_Typ>"));
    reopen();
    EXPECT_EQ(flatCard().DK_Typ, CardType::Unit);
    EXPECT_EQ(card<DKartaJednotka>(planned, true).DK_Typ, CardType::Unit);
    EXPECT_EQ(card<DKartaJednotka>(planned, true).Jednotka_Popis.Popis, "podkroví");
}

TEST_F(CardFiles, ANewCardKeepsACopyOfAFileThatWasNotSeen)
{
    const PropertyKey other = {.territory = 600016, .id = 7};
    write(pathOf("P", other), "cizí práce");
    ASSERT_TRUE(g_DKarty.Save(*g_DKarty.Create<DKartaParcela>(keyOf(other))));
    EXPECT_EQ(textOf(g_DKarty.folder + '/' + files("*.vadny_*").value(0)), "cizí práce");
    EXPECT_FALSE(g_DKarty.Create<DKartaParcela>(keyOf(other)));
    EXPECT_TRUE(g_DKarty.Create<DKartaPS>(keyOf(other)));
}

TEST_F(CardFiles, WhatCannotBeWrittenIsToldAtOnceAndOutlivesAReload)
{
    houseCard().Popis = fieldCard().Popis = "nové";
    houseCard().changed = fieldCard().changed = true;
    block(pathOf("S", house));
    block(pathOf("P", field));
    EXPECT_FALSE(g_Posudek.Save());
    ASSERT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(user.heard[0].contains(pathOf("S", house)) && user.heard[0].contains(pathOf("P", field)));

    unblock(pathOf("P", field));
    flatCard().Jednotka_Popis.Popis = "neuloženo";
    flatCard().changed = true;
    StartLoad(g_Posudek);
    EXPECT_EQ(houseCard().Popis, "nové");
    EXPECT_TRUE(houseCard().changed);
    EXPECT_TRUE(textOf(pathOf("P", field)).contains("nové"));
    EXPECT_TRUE(textOf(pathOf("J", flat)).contains("neuloženo"));
    EXPECT_EQ(g_DKarty.all().size(), 6u);
}

TEST_F(CardFiles, AReloadKeepsCardsWhoseFilesAreLost)
{
    houseCard().Popis = "uloženo";
    houseCard().changed = true;
    ASSERT_TRUE(g_DKarty.Save(houseCard()));
    ASSERT_TRUE(QDir(g_DKarty.folder).removeRecursively());
    StartLoad(g_Posudek);
    EXPECT_TRUE(textOf(pathOf("S", house)).contains("uloženo"));
}

TEST_F(CardFiles, ACardStaysWhenItsFileCannotBeDeleted)
{
    block(pathOf("S", house));
    EXPECT_FALSE(g_DKarty.Delete(CardKind::Building, keyOf(house)));
    EXPECT_EQ(g_DKarty.GetCardKind(keyOf(house)), CardKind::Building);
    EXPECT_EQ(user.heard.size(), 1);

    write(pathOf("BP", field), "bez karty");
    EXPECT_TRUE(g_DKarty.Delete(CardKind::Parcel, keyOf(field, true)));
    EXPECT_THAT(files("BP*"), IsEmpty());
    EXPECT_EQ(g_DKarty.GetCardKind(keyOf(field)), CardKind::Parcel);
}

// As when a building right became a building, or two copies of the program each made a card.
TEST_F(CardFiles, OfSeveralKindsForOnePropertyComeAndGoApart)
{
    const CardKey key = {600016, 7, false};
    for (const CardKind kind : {CardKind::Unit, CardKind::Parcel, CardKind::Building})
        ASSERT_TRUE(g_DKarty.Create(kind, key));
    EXPECT_FALSE(g_DKarty.Create(CardKind::Parcel, key));
    EXPECT_TRUE(g_DKarty.Delete(CardKind::Building, key));
    EXPECT_EQ(g_DKarty.GetCardKind(key), CardKind::Parcel);
    ASSERT_TRUE(g_DKarty.Create(CardKind::Building, key));
    ASSERT_TRUE(g_Posudek.Save());
    EXPECT_TRUE(g_DKarty.Delete(CardKind::Parcel, key));
    reopen();
    EXPECT_EQ(g_DKarty.GetCardKind(key), CardKind::Building);
    EXPECT_TRUE(g_DKarty.find(CardKind::Unit, key));
    EXPECT_FALSE(g_DKarty.find(CardKind::Parcel, key));
    EXPECT_FALSE(g_DKarty.find(key.inState(true)));
}

TEST_F(BackgroundSaving, ASettingReachesTheCardsAtOnceAndTheirFilesLater)
{
    const auto added = addManyCards();
    g_Posudek.metodika->KursEUR = 24.75;
    notices::send(Notice::CardDateChanged);
    EXPECT_EQ(houseCard().KursEUR, 24.75);
    EXPECT_FALSE(textOf(pathOf("S", house)).contains("24.75"));
    EXPECT_TRUE(eventually([&] {
        return std::ranges::all_of(added, [](const auto &card) { return textOf(pathOf("P", card)).contains("24.75"); });
    }));
    EXPECT_TRUE(textOf(pathOf("S", house)).contains("24.75"));
}

TEST_F(BackgroundSaving, NeitherUndoesALaterSaveNorBringsBackADeletedCard)
{
    const auto added = addManyCards();
    const auto describe = [](const PropertyKey &property, const char *text) -> DKartaParcela & {
        auto &parcel = card<DKartaParcela>(property);
        parcel.Popis = text;
        parcel.changed = true;
        return parcel;
    };
    // The first 64 are on their way now, the others wait.
    g_DKarty.saveInBackground();
    EXPECT_TRUE(g_DKarty.Delete(CardKind::Parcel, keyOf(added[63])));
    EXPECT_TRUE(g_DKarty.Delete(CardKind::Parcel, keyOf(added[100])));
    ASSERT_TRUE(eventually([&] { return !card<DKartaParcela>(added[127]).changed; }));
    EXPECT_TRUE(g_DKarty.Save(describe(added[127], "druhý")));
    describe(added[0], "třetí");
    ASSERT_TRUE(eventually([&] { return FileExists(pathOf("P", added.back())); }));
    ASSERT_TRUE(g_Posudek.Save());

    EXPECT_TRUE(textOf(pathOf("P", added[127])).contains("druhý"));
    EXPECT_TRUE(textOf(pathOf("P", added[0])).contains("třetí"));
    EXPECT_FALSE(FileExists(pathOf("P", added[63])) || FileExists(pathOf("P", added[100])));
    EXPECT_EQ(files().size(), 6 + 148);
}

TEST_F(BackgroundSaving, IsCompleteWhenASaveReturns)
{
    const auto added = addManyCards();
    block(pathOf("P", added[63]));
    g_DKarty.saveInBackground();
    EXPECT_FALSE(g_Posudek.Save());
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_TRUE(card<DKartaParcela>(added[63]).changed);
    EXPECT_EQ(files("*.xml").size(), 6 + 149);
}

TEST_F(BackgroundSaving, TellsOnceWhatFailsAndTriesOn)
{
    const auto added = addManyCards();
    block(pathOf("P", added.front()));
    block(pathOf("P", added.back()));
    EXPECT_TRUE(g_Posudek.Keep(OnFailure::Tell));
    EXPECT_FALSE(g_DKarty.isSaved()) << "it is only on its way";
    ASSERT_TRUE(eventually([&] { return !user.heard.isEmpty(); }));
    EXPECT_TRUE(!g_DKarty.isSaved() && g_DKarty.hasFailedToSave());
    EXPECT_TRUE(user.heard[0].contains(pathOf("P", added.front()))
                && user.heard[0].contains(pathOf("P", added.back())));

    unblock(pathOf("P", added.back()));
    g_Posudek.Keep(OnFailure::Tell);
    ASSERT_TRUE(eventually([&] { return card<DKartaParcela>(added.front()).changed; }));
    EXPECT_TRUE(textOf(pathOf("P", added.back())).contains("první"));
    EXPECT_EQ(user.heard.size(), 1);
}

TEST_F(BackgroundSaving, LeavesWhatFailsToTheSaveOfWhoWaitsForIt)
{
    const auto added = addManyCards();
    block(pathOf("P", added.front()));
    g_DKarty.saveInBackground();
    while (g_DKarty.saveFurther() > 0)
        ;
    EXPECT_TRUE(user.heard.isEmpty());
    EXPECT_EQ(std::ranges::count_if(g_DKarty.all(), &DKartaBase::changed), 1);
    EXPECT_FALSE(g_Posudek.Save());
    EXPECT_EQ(user.heard.size(), 1);
    QCoreApplication::processEvents(); // what the writer still has to say
    EXPECT_EQ(user.heard.size(), 1);
}

TEST_F(BackgroundSaving, LeavesRowsWhereTheUserHasThem)
{
    auto &rows = houseCard().Vymery.Vymery;
    rows.emplace_back().nazev = "pokoj";
    rows.emplace_back().nazev = "kuchyň";
    houseCard().changed = true;
    g_Posudek.Keep(OnFailure::Tell);
    ASSERT_TRUE(eventually([&] { return textOf(pathOf("S", house)).contains("kuchyň"); }));
    EXPECT_EQ(rows[0].nazev, "pokoj");

    ASSERT_TRUE(g_Posudek.Save());
    const QString saved = textOf(pathOf("S", house));
    EXPECT_LT(saved.indexOf("kuchyň"), saved.indexOf("pokoj"));
}
