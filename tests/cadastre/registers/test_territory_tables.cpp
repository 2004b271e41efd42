#include "cadastre/registers/territorytables.h"

#include <gmock/gmock.h>

TEST(TerritoryTables, EveryPlaceLeadsToItsRegion)
{
    for (const DistrictRow &okres : OKRES_Table.rows())
        EXPECT_TRUE(KRAJ_Table.find(okres.kraj)) << okres.nazev;
    for (const MunicipalityRow &obec : OBEC_Table.rows())
        EXPECT_TRUE(OKRES_Table.find(obec.okres)) << obec.nazev;
    for (const MunicipalityPartRow &cast : CASTOBCE_Table.rows())
        EXPECT_TRUE(OBEC_Table.find(cast.obec)) << cast.nazev;
    for (const CityDistrictRow &momc : MOMC_Table.rows())
        EXPECT_TRUE(OBEC_Table.find(momc.obec)) << momc.nazev;
    for (const KuRow &ku : KU_Table.rows()) {
        const MunicipalityRow *obec = OBEC_Table.find(ku.obec);
        ASSERT_TRUE(obec) << ku.nazev;
        EXPECT_EQ(OKRES_Table.find(obec->okres)->kraj, ku.kraj) << ku.nazev;
        EXPECT_TRUE(ku.okres == obec->okres || ku.okres == 0) << ku.nazev;
    }
}

TEST(TerritoryTables, TheCapitalHasADistrictOfItsOwn)
{
    const KuRow *ku = KU_Table.find(601527);
    ASSERT_TRUE(ku);
    EXPECT_STREQ(ku->nazev, "Běchovice");
    EXPECT_EQ(ku->okres, 0u);
    const DistrictRow *okres = OKRES_Table.find(OBEC_Table.find(ku->obec)->okres);
    EXPECT_EQ(okres->kod, 9999u);
    EXPECT_FALSE(okres->skryty);
    EXPECT_TRUE(OKRES_Table.find(3100)->skryty);
}

// The same as a search row by row.
TEST(TerritoryTables, LookUpsGiveTheFirstRow)
{
    EXPECT_EQ(KU_Table.name(1), "");

    std::vector<const MunicipalityPartRow *> expected;
    for (const MunicipalityPartRow &row : CASTOBCE_Table.rows())
        if (QString(row.nazev) == "Nová Ves")
            expected.push_back(&row);
    ASSERT_GT(expected.size(), 10u);
    EXPECT_EQ(CASTOBCE_Table.named("nová VES"), expected);
    EXPECT_EQ(CASTOBCE_Table.codeOf("Nová Ves"), expected.front()->kod);
    EXPECT_EQ(CASTOBCE_Table.codeOf("NOVÁ VES"), 0u); // only A to Z lose their case
    EXPECT_EQ(CASTOBCE_Table.codeOf("Nová Ve"), 0u);
}
