#include "analysis/land/cardfilling.h"
#include "analysis/land/land_fixture.h"
#include "analysis/land/landprices.h"

using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;

namespace {

class Land : public CardsFixture {
protected:
    Land() { shapeLand(house, garden, field); }

    // Of 10,000 m².
    PropertyKey valueOldParcel()
    {
        LV_Item &farm = sheetOf("farm.xml");
        KN_Parcela_PZE &parcel = farm.ParcelyZE.at(0);
        parcel.VYMERA_PARCELY = 10000;
        parcel.BONITY_BPEJ = {{soilOfClass(2), 10000}};
        g_Posudek.sheets->setValued(farm, &parcel, true);
        return farm.key(&parcel);
    }
    static Pozemky_Sum summary(const LandFilter &filter)
    {
        Pozemky_Sum sum;
        sum.Build(*g_Posudek.sheets, filter);
        return sum;
    }
    static std::vector<PropertyKey> listed(const LandFilter &filter)
    {
        std::vector<PropertyKey> keys;
        for (const ValuedParcel &parcel : listValuedParcels(*g_Posudek.sheets, filter))
            keys.push_back(parcel.key);
        return keys;
    }

    ZemedelskePozemkyCeny &prices = g_Posudek.zemedelskeCeny;
};

} // namespace

TEST_F(Land, SharesAreOfAllLandWithThatOfTheSimplifiedRegister)
{
    const PropertyKey old = valueOldParcel();
    reshape(garden, 800, {{soilOfClass(0), 600}, {soilOfClass(1), 200}});

    const Pozemky_Sum all = summary({});
    EXPECT_EQ(all.total, 20000u);
    EXPECT_THAT(all.kinds, ElementsAre(FieldsAre(arableLand, 9000, 45), FieldsAre(gardenLand, 800, 4),
                                       FieldsAre(builtUpLand, 200, 1)));
    EXPECT_THAT(all.classes, ElementsAre(FieldsAre(0, 600, 3), FieldsAre(1, 3200, 16), FieldsAre(3, 6000, 30)));
    EXPECT_THAT(all.soils, ElementsAre(FieldsAre(soilOfClass(0), 600, 3), FieldsAre(soilOfClass(1), 3200, 16),
                                       FieldsAre(soilOfClass(3), 6000, 30)));

    EXPECT_EQ(summary({.druh = gardenLand}).total, 10800u);
    EXPECT_THAT(listed({.druh = gardenLand}), testing::UnorderedElementsAre(garden, old));
    EXPECT_EQ(summary({.KU = house.territory}).total, 1000u);
    EXPECT_THAT(listed({.KU = field.territory}), ElementsAre(field, old));
}

TEST_F(Land, EachGroupingKeepsItsOwnCoefficients)
{
    updateFarmlandRows(g_Posudek);
    EXPECT_TRUE(prices.changed);
    auto rows = listFarmlandPrices(g_Posudek, {.druh = gardenLand}); // no filter counts here
    ASSERT_EQ(rows.size(), 2u);
    rows[0].koeficient = 10;
    setCoefficient(prices, rows[0]);

    for (const auto grouping : {ZemedelskePozemkyCeny::ByTerritory, ZemedelskePozemkyCeny::BySheet}) {
        prices.Metodika = grouping;
        updateFarmlandRows(g_Posudek);
        rows = listFarmlandPrices(g_Posudek, {field.territory, arableLand});
        ASSERT_EQ(rows.size(), 2u);
        EXPECT_EQ(rows[0].CISLO_TEL, grouping == ZemedelskePozemkyCeny::BySheet ? field.sheet : 0);
        EXPECT_EQ(rows[0].cena(), 120000);
        EXPECT_THAT(listFarmlandPrices(g_Posudek, {.KU = house.territory}), IsEmpty());
        EXPECT_THAT(listFarmlandPrices(g_Posudek, {.druh = gardenLand}), IsEmpty());
    }

    prices.Metodika = ZemedelskePozemkyCeny::WholeValuation;
    updateFarmlandRows(g_Posudek);
    const FarmlandPrice best = listFarmlandPrices(g_Posudek).at(0);
    EXPECT_EQ(best.analysis_m2, 40);
    EXPECT_DOUBLE_EQ(best.cena(), 132000);
}

TEST_F(Land, FarmlandIsDividedByItsClassesAndPricedByTheTable)
{
    prices.Ceny = {{.DRUPOZ_KOD = arableLand, .ZPF = 1, .koeficient = 25}};
    ASSERT_TRUE(g_DKarty.Delete(CardKind::Parcel, keyOf(field)));
    fillFarmlandCards(g_DKarty, g_Posudek);

    const DKarta_PorovnavaciP &land = fieldCard().PorovnavaciP;
    EXPECT_EQ(land.Ceny_Lock, DKarta_PorovnavaciP::AgriculturalPrices);
    EXPECT_EQ(*land.PlochaZ.kategorie_txt, "orná půda (1)");
    EXPECT_EQ(*land.Plocha1.kategorie_txt, "orná půda (3)");
    EXPECT_EQ(land.porovnavaci_hodnota_parcela, 3000 * 50 + 6000 * 40);
    EXPECT_TRUE(fieldCard().changed && fieldCard().inSubject);
    // The table has no row for land without soil qualities, which would make it worthless.
    EXPECT_EQ(card<DKartaParcela>(garden).PorovnavaciP.porovnavaci_hodnota_parcela, 800 * 300);
}

TEST_F(Land, SixClassesFillAllPartsOfACard)
{
    std::vector<KN_Bpej> soils;
    for (unsigned ZPF = 0; ZPF <= 5; ++ZPF)
        soils.push_back({soilOfClass(ZPF), 1500});
    reshape(field, 9000, soils);
    fillFarmlandCards(g_DKarty, g_Posudek);

    const DKarta_PorovnavaciP &land = fieldCard().PorovnavaciP;
    EXPECT_EQ(*land.PlochaZ.kategorie_txt, "orná půda");
    EXPECT_EQ(land.Plocha5.ZPF, 5u);
    EXPECT_EQ(land.Plocha5.hodnota, 1500 * 40);
}

TEST_F(Land, OwnPricesAndCardsThatWereFilledBeforeStay)
{
    DKarta_PorovnavaciP &land = fieldCard().PorovnavaciP;
    for (const auto lock : {DKarta_PorovnavaciP::EnteredPrices, DKarta_PorovnavaciP::AgriculturalPrices}) {
        land.Ceny_Lock = lock;
        fillFarmlandCards(g_DKarty, g_Posudek);
        EXPECT_EQ(land.Ceny_Lock, lock);
        EXPECT_EQ(land.PlochaZ.vymera, 9000u);
    }
}

TEST_F(Land, CostPricesReachParcelsAndTheLandOfBuildings)
{
    card<DKartaParcela>(garden).NakladovaP.cena_m2 = 7;
    setCostPrice(prices, arableLand, 11);
    setCostPrice(prices, arableLand, 12.5);
    setCostPrice(prices, builtUpLand, 900);
    ASSERT_TRUE(g_DKarty.SaveAll());
    fillCostPrices(g_DKarty, g_Posudek);

    EXPECT_EQ(fieldCard().NakladovaP.vecna_hodnota_parcela, 112500);
    EXPECT_EQ(houseCard().NakladovaP.cena_m2, 900);
    EXPECT_TRUE(houseCard().changed);
    EXPECT_EQ(card<DKartaParcela>(garden).NakladovaP.cena_m2, 7);
}
