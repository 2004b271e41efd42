// What a load tells of the prices that it changed.
#include "cardfiles.h"
#include "datacard/card.h"
#include "valuation/methodology.h"

#include <QRegularExpression>

using testing::AllOf;
using testing::HasSubstr;

namespace {

class PriceChanges : public CardFiles {
protected:
    PriceChanges()
    {
        for (DKartaBase *card : {static_cast<DKartaBase *>(&houseCard()), static_cast<DKartaBase *>(&flatCard())}) {
            DKarta_Vymery &areas = *card->GetVymery();
            areas.zap_plochy = false;
            areas.Ceny = {{category::Residential, 0, 40'000}};
            areas.Vymery = {{{.kategorie = category::Residential, .vymera = 100}}};
        }
        notices::send(Notice::CardsRecalculate);
        EXPECT_EQ(houseCard().CenyRekap.Cena, 4'000'000);
        EXPECT_TRUE(g_Posudek.Save());
    }

    // What the loading window would stay open for.
    std::string reopenWith(const std::function<void()> &changeFiles = [] {})
    {
        const QString folder = g_Posudek.folders.dkarty;
        g_Posudek.Close();
        g_Posudek.folders.dkarty = folder; // for pathOf()
        changeFiles();
        g_Posudek.folders.dkarty.clear();
        const LoadNews news;
        EXPECT_TRUE(g_Posudek.Open(identity, "OCENENI"));
        return news.text.toStdString();
    }
    // Without a value the element goes, as in a file of an earlier version.
    static void setInFile(const QString &path, const QString &element, const QString &value)
    {
        const QRegularExpression whole(QString("<%1>[^<]*</%1>").arg(element));
        QString text = textOf(path);
        ASSERT_TRUE(text.contains(whole)) << element.toStdString();
        write(path, text.replace(whole, value.isEmpty() ? "" : QString("<%1>%2</%1>").arg(element, value)));
    }
    static void valueHalfOf(const PropertyKey &property)
    {
        g_Posudek.sheets->list.AddValuedOwner(property.territory, property.sheet, 1, 1, 2);
        notices::send(Notice::ValuedShareChanged, {.property = property});
        EXPECT_TRUE(g_Posudek.Save());
    }
};

} // namespace

TEST_F(PriceChanges, AreToldOnceWithBothPrices)
{
    g_Posudek.metodika->CenaSB = g_Posudek.metodika->changed = true;
    ASSERT_TRUE(g_Posudek.Save());
    EXPECT_EQ(reopenWith(), "");
    EXPECT_THAT(reopenWith([&] { setInFile(pathOf("S", house), "Cena", "3200000"); }),
                AllOf(HasSubstr("č.p. 212:  3 200 000 → 4 000 000 Kč\r\n"), Not(HasSubstr("budoucí"))));
    EXPECT_EQ(reopenWith(), "");
    EXPECT_THAT(reopenWith([&] { setInFile(pathOf("J", flat), "Cena_Budouci", "0"); }),
                HasSubstr("budoucí stav:  0 → 4 000 000 Kč\r\n"));

    EXPECT_EQ(reopenWith([&] { setInFile(pathOf("S", house), "Cena", "4000400"); }), "") << "is shown as before";
    EXPECT_EQ(reopenWith([&] { QFile::remove(pathOf("S", house)); }), "") << "had no price";
    const auto found = g_Posudek.sheets->findProperty(flat);
    g_Posudek.sheets->setValued(*found->sheet, found->property, false);
    ASSERT_TRUE(g_Posudek.Save());
    EXPECT_EQ(reopenWith([&] { setInFile(pathOf("J", flat), "Cena", "1"); }), "") << "isn't valued";
}

TEST_F(PriceChanges, AreThoseOfTheValuedShare)
{
    valueHalfOf(house);
    EXPECT_EQ(reopenWith(), "");
    EXPECT_THAT(reopenWith([&] { setInFile(pathOf("S", house), "Podil_Hodnota", "0.25"); }),
                HasSubstr("1 000 000 → 2 000 000 Kč"));
    const auto makeOld = [&] {
        setInFile(pathOf("S", house), "Podil_Zadan", {});
        setInFile(pathOf("S", house), "Podil_Hodnota", {});
    };
    EXPECT_EQ(reopenWith(makeOld), "");
    EXPECT_TRUE(textOf(pathOf("S", house)).contains("<Podil_Hodnota>0.5<")) << "or the next change went unnoticed";
}

TEST_F(PriceChanges, AreNoneWhileASheetIsAway)
{
    valueHalfOf(house);
    const QString card = textOf(pathOf("S", house)), sheet = g_Posudek.folders.lv + "/house_with_garden.xml";
    EXPECT_EQ(reopenWith([&] { EXPECT_TRUE(QFile::rename(sheet, sheet + ".away")); }), "");
    ASSERT_TRUE(g_Posudek.Save());
    EXPECT_EQ(textOf(pathOf("S", house)), card);
    EXPECT_EQ(reopenWith([&] { EXPECT_TRUE(QFile::rename(sheet + ".away", sheet)); }), "");
    EXPECT_EQ(houseCard().CenyRekap.priceOfShare(false), 2'000'000);

    g_Posudek.RemoveLV(sheetOf("house_with_garden.xml"));
    ASSERT_TRUE(g_Posudek.Save());
    EXPECT_EQ(reopenWith(), "");
    const LoadNews news;
    load("house_with_garden.xml"); // without a chosen share
    EXPECT_THAT(news.text.toStdString(), HasSubstr("2 000 000 → 4 000 000 Kč  (oceňovaný podíl 50.00 % → 100.00 %)"));
}

TEST_F(PriceChanges, KeepTheLoadingWindowOpen)
{
    struct Window : ProgressView {
        void appendLog(const QString &text) override { log += text; }
        void showDone(const QString &text) override { button = text; }
        QString log, button;
    } window;
    const JobRunner before = installJobRunner([&window](const JobWindow &, Progress2 &progress, const JobTask &task) {
        progress.setView(&window);
        task(progress);
        progress.setView(nullptr);
    });
    reopen();
    EXPECT_EQ(window.button, "");
    setInFile(pathOf("S", house), "Cena", "3200000");
    StartLoad(g_Posudek); // of a newer extract
    installJobRunner(before);
    EXPECT_EQ(window.button, "HOTOVO");
    EXPECT_TRUE(window.log.section("HOTOVO", -1).contains("3 200 000 → 4 000 000 Kč"));
}
