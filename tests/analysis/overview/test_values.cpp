#include "analysis/overview/columns.h"
#include "analysis/overview/overview.h"
#include "datacard/store/cardchanges.h"
#include "support/cards_fixture.h"
#include "valuation/methodology.h"

namespace {

using Ceny = DKarta_Ceny;

// The 23 figures, a bar between the groups. "?" is missing, "%" a share, "~" an average, "x" forms no price.
std::string shown(const OverviewValues &values)
{
    QString line;
    ValueGroup group = ValueGroup::Prices;
    for (const ValueColumn &column : valueColumns) {
        const OverviewFigure &figure = values.*column.figure;
        QString text = figure.isMissing() ? "?" : figure.value ? QString::number(figure.value, 'g', 12) : "";
        text += figure.sign == OverviewSign::Share             ? "%"
                : figure.sign == OverviewSign::Average         ? "~"
                : figure.sign == OverviewSign::NotPriceForming ? "x"
                                                               : "";
        line += (std::exchange(group, column.group) != column.group ? "| " : "") + (text.isEmpty() ? "-" : text) + ' ';
    }
    return line.trimmed().toStdString();
}

void priceAsHouse(DKartaBase &card)
{
    Ceny &ceny = card.CenyRekap = {};
    card.DK_Typ = CardType::BuildingOnParcel;
    ceny.Cena = 5'100'400, ceny.Cena_Budouci = 7'000'000;
    ceny.VecnaHodnota = 3'000'400, ceny.ReprodukcniHodnota = 4'000'000, ceny.VecnaOpotrebeni = 25;
    ceny.zplocha_1NP = 120, ceny.obestaveny_prostor = 800, ceny.VecnaVymera = 160, ceny.VecnaJCena = 5000;
    ceny.NakladovaParcelaHodnota = 1'000'400, ceny.NakladovaParcelaJCena = 1250.5;
    ceny.NakladovaParcelaJCena_IsPrumer = true;
    ceny.PorovnavaciHodnota = 5'200'400, ceny.Porovnavaci_Odpocet_Pozemek = -100'000;
    ceny.PorovnavaciPlocha = 150, ceny.PorovnavaciCena = 34'669.33;
    ceny.VynosovaHodnota = 4'000'400, ceny.VynosovaPlocha = 140, ceny.VynosovaKapitalizace = 5.25;
    ceny.VynosovaPrijem = 320'000, ceny.VynosovaZtratyNeobsazenost = 40'000;
    ceny.VynosovaHrubyVynos = 280'000, ceny.VynosovaNaklady = 70'000;
    ceny.Dokonceno = 50, ceny.Naklady_na_dokonceni = 500'000;
}

TEST(OverviewValues, FollowStateShareAndMethodsOfTheCard)
{
    const struct {
        const char *what;
        void (*change)(DKartaBase &, Ceny &);
        const char *expected;
        bool future = false;
    } cases[] = {
        {"building and land are rounded apart", [](DKartaBase &, Ceny &) {},
         "5100000 4000000 5100000 4000000 | 3000000 4000000 120 800 5000 - - 25 | 1000000 1250.5~ | "
         "5100000 150 34669.33 | 4000000 140 280000 88 70000 5.25"},
        {"an adjusted share reduces prices alone",
         [](DKartaBase &, Ceny &c) {
             c.Podil_Zadan = true, c.Podil_Hodnota = 0.5, c.Podil_Vypocet = c.AdjustedShare, c.Podil_koeficient = -20;
         },
         "2040000% 1600000 2040000 1600000 | 1200000 1600000 120 800 5000 - - 25 | 400000 1250.5~ | "
         "2040000 150 34669.33 | 1600000 140 280000 88 70000 5.25"},
        {"half finished: the land is there in full", [](DKartaBase &, Ceny &c) { c.SB_stav = c.BothStates; },
         "5100000 2500000 3050000 2500000 | 1500000 4000000 120 800 5000 - - 25 | 1000000 1250.5~ | "
         "3050000 150 34669.33 | 2500000 140 280000 88 70000 5.25"},
        {"less the costs to complete",
         [](DKartaBase &, Ceny &c) { c.SB_stav = c.BothStates, c.SB_vypocet = c.ByCostsToComplete; },
         "5100000 3500000 4600000 3500000 | 2500000 4000000 120 800 5000 - - 25 | 1000000 1250.5~ | "
         "4600000 150 34669.33 | 3500000 140 280000 88 70000 5.25"},
        {"the future is finished", [](DKartaBase &, Ceny &c) { c.SB_stav = c.BothStates; },
         "7000000 4000000 5100000 4000000 | 3000000 4000000 120 800 5000 - - 25 | 1000000 1250.5~ | "
         "5100000 150 34669.33 | 4000000 140 280000 88 70000 5.25",
         true},
        {"a future card has only its land today", [](DKartaBase &, Ceny &c) { c.SB_stav = c.FutureState; },
         "? 1000000 ? ? | ? 4000000 120 800 5000 - - 25 | 1000000 1250.5~ | "
         "? 150 34669.33 | ? 140 280000 88 70000 5.25"},
        {"a house not yet begun on a building right is worth nothing, so nothing is missing",
         [](DKartaBase &card, Ceny &c) {
             card.DK_Typ = CardType::BuildingOfRight;
             c.SB_stav = c.BothStates, c.Dokonceno = c.NakladovaParcelaHodnota = c.Cena = 0;
         },
         "- - - - | - 4000000 120 800 5000 - - 25 | - - | - 150 34669.33 | - 140 280000 88 70000 5.25"},
        {"not price-forming", [](DKartaBase &, Ceny &c) { c.Necenotvorna = true; },
         "x 4000000 x x | 3000000 4000000 120 800 5000 - - 25 | 1000000 1250.5~ | x 150 x | x x x x x x"},
        {"a unit priced by its area",
         [](DKartaBase &card, Ceny &c) {
             card.DK_Typ = CardType::Unit;
             c.VecnaJednotka = c.VecnaJCena_IsPrumer = true, c.NakladovaParcelaHodnota = 0, c.soucasna.Vynosova = 0;
         },
         "5100000 3000000 5100000 - | 3000000 4000000 120 800 - 160 5000~ 25 | - - | 5100000 150 34669.33 | "
         "- - - - - -"},
        {"a parcel goes by the methods of land",
         [](DKartaBase &card, Ceny &c) {
             card.DK_Typ = CardType::Parcel;
             c = {.Cena = 1'000'400, .NakladovaParcelaHodnota = 1'000'400};
         },
         "1000000 1000000 - - | - - - - - - - - | 1000000 ? | - ? - | - - - - - -"},
        {"no method values a building right",
         [](DKartaBase &card, Ceny &c) { card.DK_Typ = CardType::BuildingRight, c = {}; },
         "? - - - | - - - - - - - - | - - | - ? - | - - - - - -"},
    };
    for (const auto &each : cases) {
        DKartaStavba card;
        priceAsHouse(card);
        each.change(card, card.CenyRekap);
        EXPECT_EQ(shown(valuesOfCard(card, each.future, 1000)), each.expected) << each.what;
    }
}

class OverviewOfCards : public CardsFixture {
protected:
    OverviewRow rowOf(const PropertyKey &property) const
    {
        const std::vector<OverviewRow> rows = overview.rows();
        return *std::ranges::find(rows, property, &OverviewRow::key);
    }

    const Overview overview{g_Posudek, g_DKarty};
};

TEST_F(OverviewOfCards, TakesTheFutureFromTheCardThatSpeaksForIt)
{
    houseCard().CenyRekap.Cena_Budouci = 1000;
    EXPECT_EQ(rowOf(house).future, OverviewValues());
    EXPECT_EQ(overview.sumsOf(overview.rows()).future, OverviewValues());

    g_Posudek.metodika->CenaSB = true;
    EXPECT_EQ(rowOf(house).future.market.value, 1000);

    DKartaStavba &future = *g_DKarty.Create<DKartaStavba>(keyOf(house, true));
    future.CenyRekap = {.SB_stav = Ceny::FutureState, .Cena_Budouci = 1500};
    EXPECT_EQ(rowOf(house).future.market.value, 1500);
    EXPECT_EQ(overview.sumsOf({rowOf(house)}).future.market.value, 1500);

    houseCard().CenyRekap.SB_stav = Ceny::BothStates;
    EXPECT_EQ(rowOf(house).future.market.value, 1000);

    OverviewRow row = rowOf(house);
    g_DKarty.Delete(CardKind::Building, keyOf(house));
    overview.FillCardValues(row);
    EXPECT_EQ(row.current, OverviewValues());
    EXPECT_EQ(row.future, OverviewValues());
}

TEST_F(OverviewOfCards, TellsAHouseThatOnlyItsCardKnows)
{
    EXPECT_EQ(wordsOf(rowOf(field).typeMarks), "pozemek");
    ASSERT_TRUE(ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard()));
    EXPECT_EQ(wordsOf(rowOf(field).typeMarks), "pozemek, stavba nezapsaná v KN");
    EXPECT_EQ(rowOf(field).type, OverviewType::ParcelWithBuilding);
    EXPECT_EQ(wordsOf(rowOf(house).typeMarks), "pozemek, stavba");
}

TEST_F(OverviewOfCards, RoundsSumsOnceAfterAdding)
{
    g_Posudek.metodika->zaokrouhlovani = 1000;
    priceAsHouse(houseCard());
    priceAsHouse(buildingRightCard());
    buildingRightCard().CenyRekap.VecnaJednotka = true; // the other one's cubic metres are no area
    const OverviewSums sums = overview.sumsOf({rowOf(house), rowOf(buildingRight)});
    EXPECT_EQ(shown(sums.current), "10201000 8002000 10201000 8001000 | 6001000 8000000 240 1600 - 160 - - | "
                                   "2001000 - | 10201000 300 - | 8001000 280 560000 88 140000 -");
    EXPECT_EQ(sums.landArea, sheetOf("house_with_garden.xml").Parcely[0].VYMERA_PARCELY);
}

} // namespace
