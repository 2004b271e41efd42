#include "cards.h"

using Tenant = DKarta_VynosNajemce;

TEST(Leases, AreIndexed)
{
    const struct {
        Tenant::Indexation indexation;
        quint16 since, adjusted, year;
        double index, rent;
    } cases[] = {
        {Tenant::ByCSU, 2021, 0, 2024, 1.35432, 195'022},
        {Tenant::ByCSU, 2021, 2024, 2024, 1, 144'000},
        {Tenant::ByCSU, 1998, 0, 2001, 1.08783, 156'648},
        {Tenant::ByEurostat, 2014, 0, 2015, 1.00099, 144'143},
        {Tenant::ByEurostat, 2025, 0, 2030, 1.019, 146'736},
        {Tenant::ByCSU, 2021, 0, 0, 0, 0},
        {Tenant::ByCSU, 0, 0, 2024, 0, 0},
        {Tenant::NotIndexed, 2021, 0, 2024, 0, 144'000},
    };
    for (const auto &[indexation, since, adjusted, year, index, rent] : cases) {
        auto lease = areaOf<DKarta_VynosPronajate>(100, 80);
        lease.najem_m2_mesic = 150;
        lease.indexace = indexation;
        lease.smlouva_od.year = since;
        lease.uprava_najmu.year = adjusted;
        EXPECT_EQ(lease.CalculateNajem(year, 25), rent);
        EXPECT_NEAR(lease.index, index, 0.000005);
    }
}

TEST(Leases, TellWhichRateTheirIndexLacks)
{
    const int next = inflationRates().back().year + 1;
    Tenant contract{.smlouva_od = {1, 3, 2021}, .indexace = Tenant::ByCSU};
    EXPECT_EQ(missingRateYear(contract, next), 0) << "the valuation's own year may come later";
    EXPECT_EQ(missingRateYear(contract, next + 1), next);
    contract.uprava_najmu.year = quint16(next + 1);
    EXPECT_EQ(missingRateYear(contract, next + 1), 0) << "nothing to index";
    EXPECT_EQ(missingRateYear({.smlouva_od = {1, 3, 2021}}, next + 1), 0);
}

TEST(Leases, CompleteTheRentThatIsNotEntered)
{
    auto lease = areaOf<DKarta_VynosPronajate>(100, 57.3);
    lease.najem_zadane = true;
    lease.najem_mesic = 12'345;
    EXPECT_EQ(lease.CalculateNajem(2024, 25), 148'140);
    EXPECT_EQ(lease.najem_m2_mesic, 215.45);

    lease.najem_zadane = false;
    EXPECT_EQ(lease.CalculateNajem(2024, 25), 148'143); // of the unrounded 12 345.285
    EXPECT_EQ(lease.najem_mesic, 12'345);

    lease = areaOf<DKarta_VynosPronajate>(category::ParkingPlace, 60, 5);
    lease.najem_m2_mesic = 100;
    lease.mena_kod = Tenant::EUR;
    EXPECT_EQ(lease.CalculateNajem(2024, 25.2), 151'200);
    lease.ob_najem_m2_mesic = 1200;
    lease.indexace = Tenant::ByCSU;
    EXPECT_EQ(lease.CalculateNajem(2024, 25.2), 72'000);
}

TEST(Income, ExpensesInPerCentAreRoundedToHundredsUnlessTheyAreSmall)
{
    DKarta_VynosVydaje item{"správa", DKarta_VynosVydaje::PerCentOfIncome, 5};
    for (const auto &[income, amount] : {std::pair(980, 49), {19'990, 1'000}, {20'990, 1'000}, {21'010, 1'100}}) {
        item.Calculate(income, 0);
        EXPECT_EQ(item.vydaj_castka, amount);
    }
    item.vydaj_proc = 3.3;
    item.Calculate(1'234'567, 0);
    EXPECT_EQ(item.vydaj_castka, 40'700);
    item.vydaj_typ = DKarta_VynosVydaje::Amount;
    item.Calculate(1, 1);
    EXPECT_EQ(std::tie(item.vydaj_castka, item.vydaj_proc), std::tuple(40'700, 0));
}

TEST(Income, UsualRentsAreKeptForTheUnleasedRows)
{
    const AnalyzaVyhodnoceni rents{{median(120, 90)}};
    DKarta_Vynosova income;
    income.Nepronajate = {areaOf<DKarta_VynosNepronajate>(120, 10), areaOf<DKarta_VynosNepronajate>(110, 10)};
    income.Ceny = {{100, 0, 1}, {110, 0, 2}, {110, 0, 3}};
    std::vector<DKarta_Vymera_Cena> former;
    EXPECT_EQ(income.CalculateNepronajate(income.Nepronajate[0], rents), 0);
    EXPECT_EQ(income.CalculateNepronajate(income.Nepronajate[1], rents), 240);

    EXPECT_TRUE(income.SyncCeny(rents, former));
    ASSERT_EQ(income.Ceny.size(), 2u);
    EXPECT_EQ(std::tie(income.Ceny[0].jcena, income.Ceny[1].jcena), std::tuple(2, 90));
    EXPECT_FALSE(income.SyncCeny(rents, former));

    const auto rows = std::exchange(income.Nepronajate, {});
    EXPECT_TRUE(income.SyncCeny(rents, former));
    EXPECT_TRUE(income.Ceny.empty());
    income.Nepronajate = rows;
    EXPECT_TRUE(income.SyncCeny(rents, former));
    EXPECT_EQ(income.CalculateNepronajate(income.Nepronajate[1], rents), 240) << "the rent came back";
}

TEST(Income, CategoriesAreMergedWithoutTheirSubcategories)
{
    DKarta_Vymery areas{.Vymery = {areaOf(110, 100), areaOf(120, 0)}};
    areas.RebuildSums();
    DKarta_Vynosova income;
    income.Pronajate = {areaOf<DKarta_VynosPronajate>(110, 30), areaOf<DKarta_VynosPronajate>(130, 0),
                        areaOf<DKarta_VynosPronajate>(110, 0)};
    income.Nepronajate = {areaOf<DKarta_VynosNepronajate>(110, 60), areaOf<DKarta_VynosNepronajate>(100, 0)};
    income.Pronajate[0].podkategorie = 1;
    income.Pronajate[0].najem_rok = 892'000;
    income.Pronajate[1].najem_rok = 5; // a rent for a square metre needs an area,
    income.Pronajate[2].najem_zadane = true;
    income.Pronajate[2].najem_mesic = 9'000; // and one for a mast on the roof doesn't
    income.Pronajate[2].CalculateNajem(2024, 25);
    income.ztraty_neobsazenost_proc = 5;
    income.ztraty_slevy_proc = 2;

    EXPECT_EQ(income.Calculate(areas.categorySums, 0), 0); // no rate
    EXPECT_EQ(income.prijem_hruby, 931'000);
    ASSERT_EQ(income.SumK.size(), 3u);
    const DKarta_VynosSumK_Item &offices = income.SumK[1];
    EXPECT_EQ(std::tie(offices.comparative.vymera, offices.leased.vymera, offices.unleased.vymera),
              std::tuple(100, 30, 60));
    EXPECT_EQ(income.SumK[2].kategorie, 100u);
}
