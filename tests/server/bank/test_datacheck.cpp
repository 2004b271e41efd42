#include "datacard/card.h"
#include "server/bank/datacheck.h"
#include "support/matchers.h"
#include "support/sample_valuation.h"
#include "valuation/open/openvaluation.h"

#include <gmock/gmock.h>

using testing::Each;

TEST(BankDataCheck, AsksForTheClassesThatTheDecreeKnows)
{
    SampleValuation sample(SampleValuation::House);
    DKarta_PENB &certificate = sample.card<DKartaStavba>().PENB;
    const struct {
        quint32 decree, primaryClass, totalClass;
        QString problem;
    } cases[] = {
        {0, 3, 3, "PENB není vyplněn"},
        {1, 0, 0, {}},
        {2, 0, 0, {}},
        {3, 0, 3, "není zadána klasifikační třída"},
        {3, 3, 0, "není zadána klasifikační třída (celková energie)"},
        {3, 3, 3, {}},
        {4, 0, 3, "není zadána klasifikační třída"},
        {5, 3, 0, {}},
    };
    const QString house = FormatNemText(&sample.sheet().Parcely.at(0));
    for (const auto &[decree, primaryClass, totalClass, problem] : cases) {
        certificate.VyhlaskaKod = decree;
        certificate.NeobnovitelnaKod = primaryClass;
        certificate.CelkovaKod = totalClass;
        EXPECT_EQ(problemsForBank(*g_Posudek.sheets, g_DKarty),
                  problem.isEmpty() ? QString() : house + "  PENB: " + problem)
            << decree << ' ' << primaryClass << ' ' << totalClass;
    }
}

TEST(BankDataCheck, MissesTheCardOfEachValuedProperty)
{
    SampleValuation sample(SampleValuation::House);
    const SubjectCounts valued = g_Posudek.sheets->CountSubjectItems(sample.sheet());
    const QStringList problems = problemsForBank(*g_Posudek.sheets, CardLists()).split("\r\n");
    EXPECT_EQ(problems.size(), valued.parcels + valued.buildings + valued.units);
    EXPECT_THAT(problems, Each(mentions("  nemá založenou datovou kartu")));
}

TEST(BankDataCheck, NamesParcelsOfTheSimplifiedRegisterByThemselves)
{
    SampleValuation sample(SampleValuation::House);
    EXPECT_TRUE(unnamedInExport(g_Posudek).oldParcels.isEmpty());
    KN_Parcela_PZE &old = sample.sheet().ParcelyZE.emplace_back();
    old.par_cis = 915;
    old.inSubject = true;
    EXPECT_THAT(unnamedInExport(g_Posudek).oldParcels, testing::ElementsAre(mentions("915")));
    EXPECT_TRUE(unnamedInExport(g_Posudek).onNoSheet.isEmpty());
}
