#include "cards.h"
#include "datacard/progress.h"

using enum Method;
using C = DKarta_Ceny;

// By comparison 1 000 000, by income 600 000, by cost 700 000 with its land.
static DKarta_Ceny valued()
{
    return {.VecnaHodnota = 500'000,
            .ReprodukcniHodnota = 800'000,
            .NakladovaParcelaHodnota = 200'000,
            .obestaveny_prostor = 850,
            .Dokonceno = 60,
            .Naklady_na_dokonceni = 150'000,
            .PorovnavaciHodnota = 1'100'000,
            .Porovnavaci_Odpocet_Pozemek = -100'000,
            .VynosovaHodnota = 600'000,
            .VynosovaPrijem = 48'000};
}

TEST(Recapitulation, ChoosesTheMethod)
{
    const CardType house = CardType::BuildingOnParcel;
    const struct {
        const char *name;
        CardType type;
        MetodikaCena choice;
        Method lock, method, lockAfterwards;
    } cases[] = {
        {"by default", house, {}, None, Comparative, None},
        {"as chosen for buildings", house, {.Cena_trzni_stavby = 1}, None, Income, None},
        {"not for units", CardType::Unit, {.Cena_trzni_stavby = 1}, None, Comparative, None},
        {"as chosen for units", CardType::Unit, {.Cena_typ = 3, .Cena_trzni_jednotky = 1}, None, Income, None},
        {"switched off", house, {.Porovnavaci = 0}, None, None, None},
        {"locked", house, {}, Income, Income, Income},
        {"locked to what is off", house, {.Vynosova = 0}, Income, Comparative, None},
        {"usual price", house, {.Cena_typ = 1}, Income, Comparative, Income},
        {"no lock chooses cost", house, {}, Cost, Comparative, Cost},
        {"cost value", house, {.Cena_typ = 2}, Income, Cost, None},
        {"cost value, switched off", house, {.Cena_typ = 2, .Nakladova = 0}, Income, None, None},
        {"unknown price", house, {.Cena_typ = 4}, Income, None, Income},
        {"land has its own switches", CardType::Parcel, {}, Income, None, None},
        {"land", CardType::OldParcel, {.Cena_trzni_pozemky = 1, .Vynosova_poz = 1}, None, Income, None},
        {"building right", CardType::BuildingRight, {.Cena_typ = 2}, None, None, None},
    };
    for (const auto &[name, type, choice, lock, method, lockAfterwards] : cases) {
        DKarta_Ceny ceny{.soucasna_metoda_lock = lock, .soucasna = choice};
        EXPECT_EQ(ceny.GetFinalMethods(type).current, method) << name;
        EXPECT_EQ(ceny.soucasna_metoda_lock, lockAfterwards) << name;
    }

    DKarta_Ceny ceny{.soucasna_metoda_lock = Income, .budouci = {.Cena_trzni_stavby = 1, .Vynosova = 0}};
    EXPECT_EQ(ceny.GetFinalMethods(house, true), (FinalMethods{Comparative, Income})); // the current switches hold
    ceny.Necenotvorna = true;
    EXPECT_EQ(ceny.GetFinalMethods(house), FinalMethods());
}

TEST(Recapitulation, DerivesTheCurrentPrice)
{
    const struct {
        C::State state;
        C::Derivation derivation;
        quint32 priceType;
        double current, future;
    } cases[] = {
        {C::CurrentState, C::ByCompletion, 0, 1'000'000, 1'000'000},
        {C::FutureState, C::ByCompletion, 0, 0, 1'000'000},
        {C::BothStates, C::ByCompletion, 0, 680'000, 1'000'000},
        {C::BothStates, C::ByCostsToComplete, 0, 850'000, 1'000'000},
        {C::BothStates, C::ByCompletion, MetodikaCena::CostValue, 700'000, 700'000},
        {C::FutureState, C::ByCompletion, MetodikaCena::CostValue, 0, 700'000},
    };
    for (const auto &[state, derivation, priceType, current, future] : cases) {
        DKarta_Ceny ceny = valued();
        ceny.SB_stav = state;
        ceny.SB_vypocet = derivation;
        ceny.soucasna.Cena_typ = ceny.budouci.Cena_typ = priceType;
        EXPECT_TRUE(ceny.UpdateCena(CardType::BuildingOnParcel));
        EXPECT_EQ(std::tie(ceny.Cena, ceny.Cena_Budouci), std::tie(current, future));
        EXPECT_FALSE(ceny.UpdateCena(CardType::BuildingOnParcel));
    }
}

TEST(Recapitulation, KeepsTheLandOfAnUnfinishedHouseWhole)
{
    DKartaStavba card;
    card.DK_Typ = CardType::BuildingOnParcel;
    DKarta_Ceny &ceny = card.CenyRekap;
    ceny.SB_stav = C::BothStates;
    ceny.PorovnavaciHodnota = 6'000'000;
    const struct {
        const char *name;
        double comparedLand, guidePrice;
        C::Derivation derivation;
        double completion, costs, current;
        const char *problem;
    } cases[] = {
        {"just begun", 3e6, 500'000, C::ByCompletion, 0, 0, 3'000'000, ""},
        {"a tenth built", 3e6, 500'000, C::ByCompletion, 10, 0, 3'600'000, ""},
        {"land only at its guide price", 0, 500'000, C::ByCompletion, 10, 0, 1'050'000, ""},
        {"land dearer than all", 0, 8e6, C::ByCompletion, 50, 0, 7'000'000, "převyšuje budoucí"},
        {"land without a price", 0, 0, C::ByCompletion, 10, 0, 600'000, "směrná cena"},
        {"no progress", 3e6, 0, C::ByCompletion, 100, 0, 9'000'000, "dokončená"},
        {"no costs", 3e6, 0, C::ByCostsToComplete, 10, 0, 9'000'000, "dokončená"},
        {"more than finished", 3e6, 0, C::ByCompletion, 120, 0, 0, "100 %"},
        {"costs", 3e6, 0, C::ByCostsToComplete, 0, 9e6, 0, ""},
        {"costs above the value", 3e6, 0, C::ByCostsToComplete, 0, 9'000'001, 0, "převyšují"},
    };
    for (const auto &[name, comparedLand, guidePrice, derivation, completion, costs, current, problem] : cases) {
        ceny.Porovnavaci_Pripocet_Pozemek = comparedLand;
        ceny.NakladovaParcelaHodnota = guidePrice;
        ceny.SB_vypocet = derivation;
        ceny.Dokonceno = completion;
        ceny.Naklady_na_dokonceni = costs;
        ceny.UpdateCena(card.DK_Typ);
        EXPECT_DOUBLE_EQ(ceny.Cena, current) << name;
        EXPECT_EQ(progressProblem(card).isEmpty(), *problem == 0) << name;
        EXPECT_TRUE(progressProblem(card).contains(problem)) << name;
    }
    EXPECT_FALSE(hasPrice(card, false));
    EXPECT_TRUE(hasPrice(card, true));
    ceny.SB_vypocet = C::ByCompletion;
    ceny.Porovnavaci_Pripocet_Pozemek = 0;
    ceny.soucasna.Nakladova = 0;
    EXPECT_TRUE(card.UsesNakladovaPozemek());
    ceny.Porovnavaci_Pripocet_Pozemek = 1;
    EXPECT_FALSE(card.UsesNakladovaPozemek());

    // A house without land, on a building right, say.
    ceny.Porovnavaci_Pripocet_Pozemek = ceny.Dokonceno = 0;
    EXPECT_TRUE(hasPrice(card, false)) << "nothing is built, and that is known";
    ceny.PorovnavaciHodnota = 0;
    ceny.NakladovaParcelaHodnota = 500'000;
    ceny.UpdateCena(card.DK_Typ);
    EXPECT_EQ(ceny.Cena, 0) << "not what the land costs";
    EXPECT_FALSE(hasPrice(card, false));
}

TEST(Recapitulation, SumsTheValuedShareOfAState)
{
    DKarta_Ceny ceny = valued();
    ceny.SB_stav = C::BothStates;
    ceny.Podil_Hodnota = 0.5;
    ceny.Podil_Vypocet = C::AdjustedShare;
    ceny.Podil_koeficient = -10;
    EXPECT_EQ(ceny.withShare(1'000'000), 1'000'000);
    ceny.Podil_Zadan = true;
    ceny.UpdateCena(CardType::BuildingOnParcel);

    // Price, construction, reproduction, land, comparative and income value, income and volume of two such cards.
    const auto twice = [&ceny](CardType type, bool future) {
        DKarta_Ceny sum;
        ceny.AddToSum(type, future, sum);
        ceny.AddToSum(type, future, sum);
        return std::vector{sum.Cena,
                           sum.VecnaHodnota,
                           sum.ReprodukcniHodnota,
                           sum.NakladovaParcelaHodnota,
                           sum.PorovnavaciHodnota,
                           sum.VynosovaHodnota,
                           sum.VynosovaPrijem,
                           sum.obestaveny_prostor};
    };
    using testing::ElementsAre;
    EXPECT_THAT(twice(CardType::BuildingOnParcel, false),
                ElementsAre(612'000, 270'000, 720'000, 180'000, 612'000, 396'000, 96'000, 1700));
    EXPECT_THAT(twice(CardType::Building, true),
                ElementsAre(900'000, 450'000, 720'000, 0, 900'000, 540'000, 96'000, 1700));
    EXPECT_EQ(ceny.GetPorovnavaciHodnota(false, true, true, 10'000), 310'000);
    EXPECT_EQ(ceny.GetPorovnavaciHodnota(true, false, true), 1'000'000);
    ceny.Necenotvorna = true;
    EXPECT_THAT(twice(CardType::BuildingOnParcel, true), ElementsAre(0, 450'000, 720'000, 180'000, 0, 0, 0, 1700));
}

TEST(Recapitulation, RoundsPricesHalfUp)
{
    const std::tuple<double, quint32, double> cases[] = {
        {1'999.5, 0, 2'000},
        {1'994.4, 0, 1'994},
        {19'994, 0, 19'990},
        {19'995, 0, 20'000},
        {199'949, 0, 199'900},
        {1'999'499, 0, 1'999'000},
        {2'004'999, 0, 2'000'000},
        {2'005'000, 0, 2'010'000},
        {1'500, 1000, 2'000},
        {149'999, 100'000, 100'000},
        {2.5, 7, 3},
        {-2.5, 1, -2},
        {-25'555.5, 0, -25'555},
    };
    for (const auto &[value, code, rounded] : cases)
        EXPECT_EQ(RoundPrice(value, code), rounded) << value;
}
