// A valuation as a version of December 2026 wrote it. It opens as it was left, and then meets a newer extract. Its files
// are never written anew: no later version can.
#include "datacard/card.h"
#include "datacard/store/subjectsums.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "support/sample_valuation.h"
#include "valuation/open/loadjob.h"
#include "valuation/open/valuationlist.h"

#include <gmock/gmock.h>

#include <QDir>

using testing::HasSubstr;

namespace {

class FormerValuation : public testing::Test {
protected:
    FormerValuation()
    {
        g_Posudek.Close(); // the one that the sample makes
        const QString written = QString(SAMPLES_DIR) + "/former_valuation", year = folders().data + "/OCENENI/2026";
        WalkFolder(written, Walk::FilesDeep, "*.*", [&](const QString &name, const QString &folder) {
            QDir().mkpath(year + '/' + folder);
            EXPECT_TRUE(QFile::copy(written + '/' + folder + '/' + name, year + '/' + folder + '/' + name));
        });
        g_PosudkyList.year = 2026;
        g_PosudkyList.LoadPosudkyList(0);
        identity = g_PosudkyList.heads.at(0); // the other one was never saved
        extract = year + '/' + valuationFolderName(g_PosudkyList.heads.at(0)) + "/LV/plots.xml";
    }

    // These return what the loading window tells.
    std::string open() const
    {
        const LoadNews news;
        EXPECT_TRUE(g_Posudek.Open(identity, "OCENENI"));
        return news.text.toStdString();
    }
    std::string load(const QByteArray &extract) const
    {
        const QString path = sample.place.filePath("newer.xml");
        EXPECT_TRUE(writeFileSafely(path, extract));
        g_Posudek.AddLVFiles(PosudekLVitem::Sheet, {{path, sample.sheet().key()}});
        const LoadNews news;
        StartLoad(g_Posudek);
        return news.text.toStdString();
    }
    // The valuation's extract with each of the texts replaced once.
    QByteArray extractWith(const std::vector<std::pair<QByteArray, QByteArray>> &changes) const
    {
        QByteArray content;
        ReadFileBytes(extract, content);
        for (const auto &[before, after] : changes) {
            const qsizetype at = content.indexOf(before);
            EXPECT_GE(at, 0) << before.toStdString();
            content.replace(at, before.size(), after);
        }
        return content;
    }
    static std::map<QString, QByteArray> files()
    {
        std::map<QString, QByteArray> contents;
        WalkFolder(g_Posudek.folders.root, Walk::FilesDeep, "*.xml", [&](const QString &name, const QString &folder) {
            ReadFileBytes(g_Posudek.folders.root + '/' + folder + '/' + name, contents[folder + '/' + name]);
        });
        return contents;
    }
    static std::map<quint64, double> prices()
    {
        std::map<quint64, double> all;
        for (const DKartaBase *card : g_DKarty.all())
            all[card->IdKN] = currentValueOf(*card, *g_Posudek.metodika).value;
        return all;
    }

    // What is valued.
    enum : quint64 {
        House = 300205707,
        UnrecordedHouse = 300206707,
        FieldByAnalysis = 300207707, // for 34 a square metre, as means were rounded then
        FieldByTypedPrice = 300208707,
        FieldByIncome = 300209707,
        Flat = 300210707,
    };

    SampleValuation sample{SampleValuation::Empty};
    PosudekBase identity;
    QString extract;
};

} // namespace

TEST_F(FormerValuation, OpensAsItWasLeftAndThenFollowsTheCadastre)
{
    EXPECT_EQ(open(), "");
    std::map<quint64, double> expected = {{House, 4'000'000},         {UnrecordedHouse, 8'550'000},
                                          {FieldByAnalysis, 170'000}, {FieldByTypedPrice, 80'000},
                                          {FieldByIncome, 1'370'000}, {Flat, 1'650'000}};
    EXPECT_EQ(prices(), expected);
    EXPECT_TRUE(g_Posudek.Save());
    const auto opened = files();
    g_Posudek.Close();
    EXPECT_EQ(open(), "");
    EXPECT_EQ(files(), opened);

    const QByteArray
        arable = "orná půda",
        newPlot =
            "<PARCELA><PAR_IDENT><parcela><id>8</id><par_cis>512</par_cis><podd_cis>12</podd_cis></parcela></PAR_IDENT>"
            "<VYMERA_PARCELY>162</VYMERA_PARCELY><DRUH_POZ>zastavěná plocha a "
            "nádvoří</DRUH_POZ><SOUCASTI_STAVBA><stavba>"
            "<id>7</id><typbud_zkr>č.p.</typbud_zkr><cisla_domovni>99</cisla_domovni></stavba></SOUCASTI_STAVBA></"
            "PARCELA>";
    const std::string told = load(extractWith({{">386<", ">800<"},
                                               {arable, "lesní pozemek"},
                                               {arable, "trvalý travní porost"},
                                               {">45656<", ">91312<"},
                                               {"kod=\"1\">byt<", "kod=\"4\">dílna nebo provozovna<"},
                                               {"</POZEMKY>", newPlot + "</POZEMKY>"}}));
    expected[FieldByAnalysis] = 0; // which has no forest
    expected[FieldByIncome] = 2'740'000;
    expected[8] = 0;
    EXPECT_EQ(prices(), expected);
    for (const char *line :
         {"přibyly nemovitosti", "Do součtu se počítají obě", "výměra 386 → 800 m2, cena zůstává 4 000 000 Kč",
          "170 000 → 0 Kč  (orná půda → lesní pozemek)", "trvalý travní porost, cena zůstává 80 000 Kč",
          "1 370 000 → 2 740 000 Kč", "byt → dílna nebo provozovna, cena zůstává 1 650 000 Kč"})
        EXPECT_THAT(told, HasSubstr(line));
}

// That version loaded newer extracts, but told its cards nothing of them.
TEST_F(FormerValuation, FollowsAnExtractThatItHadAlready)
{
    EXPECT_TRUE(writeFileSafely(extract, extractWith({{"orná půda", "lesní pozemek"}, {">386<", ">800<"}})));
    const std::string told = open();
    EXPECT_THAT(told, HasSubstr("170 000 → 0 Kč  (orná půda → lesní pozemek)")) << "34 was a rounded mean, not typed";
    EXPECT_THAT(told, HasSubstr("výměra 386 → 800 m2, cena zůstává 4 000 000 Kč"));
}
