#include "cards.h"
#include "datacard/methods/incometables.h"
#include "datacard/unleasedareas.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Lease = DKarta_VynosPronajate;

static std::vector<std::string> unleasedRows(const DKartaBase &card)
{
    std::vector<std::string> rows;
    for (const DKarta_VynosNepronajate &row : card.GetVynosova()->Nepronajate)
        rows.push_back(QString("%1|%2|%3|%4 m2|%5 ks|%6")
                           .arg(FormatPodlaziKod(row.umisteni_ID), *row.kategorie_txt, *row.nazev)
                           .arg(row.vymera, 0, 'g', 17)
                           .arg(row.ks)
                           .arg(row.K1)
                           .toStdString());
    return rows;
}

static DKartaStavba officeBuilding()
{
    DKartaStavba card;
    card.Vymery.K1 = true;
    card.Vymery.Vymery = {areaOf(category::Storage, 40), areaOf(category::Storage, 60),
                          areaOf(category::Storage, 100, 0, NP(2)), areaOf(category::ParkingPlace, 0, 10, PP(1))};
    card.Vymery.Vymery[0].nazev = "sklep";
    card.Vymery.Vymery[2].K1 = 0.5;
    for (DKarta_Vymera_Item &row : card.Vymery.Vymery)
        row.kategorie_txt = row.ks ? "P" : "S";
    card.Vynosova.Pronajate = {areaOf<Lease>(category::Storage, 50),
                               areaOf<Lease>(category::ParkingPlace, 37.5, 3, PP(1))};
    return card;
}

TEST(UnleasedAreas, AreTheRoomsLessTheLeases)
{
    const struct {
        UnleasedFill way;
        std::vector<std::string> rows;
        bool mixed;
        int notSubtracted;
    } cases[] = {
        {UnleasedFill::ByCategory, {"|S||150 m2|0 ks|1", "|P||0 m2|7 ks|1"}, true, 0},
        {UnleasedFill::ByCategoryAndStorey,
         {"1.NP|S||50 m2|0 ks|1", "2.NP|S||100 m2|0 ks|0.5", "1.PP|P||0 m2|7 ks|1"},
         false,
         0},
        // The first room is too small for the lease, and the second isn't tried.
        {UnleasedFill::RowByRow,
         {"1.NP|S|sklep|40 m2|0 ks|1", "1.NP|S||60 m2|0 ks|1", "2.NP|S||100 m2|0 ks|0.5", "1.PP|P||0 m2|7 ks|1"},
         false,
         1},
    };
    for (const auto &[way, rows, mixed, notSubtracted] : cases) {
        DKartaStavba card = officeBuilding();
        card.Vynosova.K2 = true;
        const UnleasedFillReport report = fillUnleased(card, way);
        EXPECT_EQ(unleasedRows(card), rows);
        EXPECT_EQ(report.mixedCoefficients, mixed);
        EXPECT_EQ(report.notSubtracted, notSubtracted);
        EXPECT_EQ(card.Vynosova.Nepronajate.back().kategorie_jednotka, AreaUnit::Pieces);
        EXPECT_TRUE(card.Vynosova.K1 && card.Vynosova.K2 && !card.Vynosova.K3);
    }
}

TEST(UnleasedAreas, LeasesThatAddUpToTheRoomsLeaveNothing)
{
    DKartaStavba card;
    card.Vymery.Vymery = {areaOf(category::Storage, 30.3)};
    card.Vynosova.Pronajate = {areaOf<Lease>(category::Storage, 20.1), areaOf<Lease>(category::Storage, 10.2),
                               areaOf<Lease>(category::Storage, 0.1)};
    const UnleasedFillReport report = fillUnleased(card, UnleasedFill::RowByRow);
    EXPECT_EQ(report.notSubtracted, 1);
    EXPECT_TRUE(report.allLeased);
    EXPECT_THAT(unleasedRows(card), IsEmpty());
}

TEST(UnleasedAreas, LeasesWithoutSizeAreToldWhereTheyMayTakeRoom)
{
    DKartaStavba card;
    card.Vymery.Vymery = {areaOf(category::Storage, 30), areaOf(category::Residential, 60)};
    card.Vynosova.Pronajate = {areaOf<Lease>(category::Storage, 0), areaOf<Lease>(category::Residential, 0),
                               areaOf<Lease>(category::Residential, 60), areaOf<Lease>(category::Catering, 0)};
    const UnleasedFillReport report = fillUnleased(card, UnleasedFill::ByCategory);
    EXPECT_EQ(report.withoutSize, 1) << "of the storage alone something is left";
    EXPECT_EQ(report.notSubtracted, 0);
    EXPECT_EQ(card.Vynosova.Nepronajate.size(), 1u);
}

TEST(UnleasedAreas, AreOutdatedOnceTheirRoomsMeasureSomethingElse)
{
    const struct {
        const char *what;
        double before, counted, measured;
        bool isOutdated;
    } cases[] = {
        {"untouched", 41, 41, 41, false},
        {"rooms corrected", 41, 41, 103, true},
        {"rooms corrected downwards", 103, 103, 41, true},
        {"both corrected", 41, 103, 103, false},
        {"corrected by half", 41, 100, 103, true},
        {"corrected to what is shown", 41, 103.4, 103.3725, false},
        {"let in part", 103, 41, 103, false},
        {"let in part, then rooms corrected", 103, 41, 104, false},
    };
    for (const auto &[what, before, counted, measured, isOutdated] : cases) {
        SCOPED_TRACE(what);
        DKartaJednotka card;
        card.Vymery.Vymery = {areaOf(category::Residential, before - 0.3), areaOf(category::Residential, 0.3)};
        card.Vynosova.Pronajate = {areaOf<Lease>(category::Residential, 10)};
        fillUnleased(card, UnleasedFill::ByCategory);
        card.Vynosova.Nepronajate[0].vymera = counted - 10;
        card.Vymery.Vymery[0].vymera = measured - 0.3;
        const std::vector<OutdatedArea> outdated = outdatedAreas(card);
        ASSERT_EQ(outdated.size(), isOutdated ? 1u : 0u);
        if (isOutdated)
            EXPECT_EQ(std::pair(outdated[0].measured, outdated[0].counted), std::pair(measured, counted));
        card.Vynosova.takenOver.clear();
        EXPECT_THAT(outdatedAreas(card), IsEmpty()) << "typed rows may count with anything";
    }
}

TEST(UnleasedAreas, OfLandAreItsPartsOrElseTheRestOfTheParcel)
{
    DKartaParcela card;
    card.DK_Typ = CardType::Parcel;
    card.parcelaKN.DRUPOZ_KOD = 2;
    card.parcelaKN.VYMERA_PARCELY = 1000;
    card.Vynosova.Pronajate = {areaOf<Lease>(category::OutdoorParkingPlace, 50, 4, 0)};
    EXPECT_TRUE(fillUnleased(card, UnleasedFill::Land).text().isEmpty());
    EXPECT_THAT(unleasedRows(card), ElementsAre("|orná půda||950 m2|0 ks|1"));

    card.CenyRekap.soucasna.Porovnavaci_poz = true;
    card.PorovnavaciP.PlochaZ = landPart(2, 875, 40);
    card.PorovnavaciP.Plocha4 = landPart(category::OutdoorParkingPlace, 125, 150'000, 10);
    EXPECT_TRUE(fillUnleased(card, UnleasedFill::Land).text().isEmpty());
    EXPECT_THAT(unleasedRows(card), ElementsAre("|orná půda||875 m2|0 ks|1", "|parkovací stání||75 m2|6 ks|1"));

    card.CenyRekap.soucasna.Porovnavaci_poz = false;
    card.Vynosova.Pronajate[0].vymera = 1000;
    fillUnleased(card, UnleasedFill::Land);
    EXPECT_THAT(unleasedRows(card), IsEmpty());
}

TEST(Sensitivity, HasNoValueAtRatesOfZeroAndBelow)
{
    const auto valuesAt = [](double rate) {
        std::vector<double> values;
        for (const SensitivityRow &row : sensitivityOf({.kapitalizace = rate, .prijem_cisty = 120'000}))
            values.push_back(row.value.value_or(-1));
        return values;
    };
    EXPECT_THAT(valuesAt(6), ElementsAre(2'285'714, 2'181'818, 2'086'957, 2'000'000, 1'920'000, 1'846'154, 1'777'778));
    EXPECT_THAT(valuesAt(0.5), ElementsAre(-1, -1, 48e6, 24e6, 16e6, 12e6, 9.6e6));
    EXPECT_THAT(valuesAt(0), IsEmpty());
}

TEST(IncomeRatios, CompareEachCategoryWithItselfTheWholeAndTheLayout)
{
    DKarta_Vynosova income;
    income.Pronajate = {areaOf<Lease>(category::Storage, 0.1), areaOf<Lease>(category::Residential, 0.5)};
    income.Nepronajate = {areaOf<DKarta_VynosNepronajate>(category::Storage, 0.2)};
    income.Pronajate[0].najem_rok = 900;
    income.Nepronajate[0].najem_rok = 100;
    income.BuildSumK(AreaSums{{.kategorie = category::Storage, .vymera = 0.3}});

    const auto figures = [&](std::size_t row) {
        const IncomeRatios r = ratiosOf(income.SumK.at(row), income.SumK.front());
        return std::vector{r.leasedArea, r.unleasedArea, r.leasedIncome, r.unleasedIncome, r.ofAllArea, r.ofAllIncome};
    };
    EXPECT_THAT(figures(0), ElementsAre(75, 25, 90, 10, 0, 0));
    EXPECT_THAT(figures(1), ElementsAre(33, 67, 90, 10, 38, 100));
    EXPECT_THAT(figures(2), ElementsAre(100, 0, 0, 0, 63, 0));
    EXPECT_TRUE(matchesLayout(income.SumK[1]));
    EXPECT_FALSE(matchesLayout(income.SumK[2]));
}
