// What a valuation does to all its cards, and what it learns from them.
#include "datacard/expenses.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardchanges.h"
#include "datacard/store/cardcreation.h"
#include "datacard/store/subjectsums.h"
#include "support/cards_fixture.h"

using enum category::Code;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class AllCards : public CardsFixture {
protected:
    static DKarta_VynosPronajate &lease(DKartaBase &card, double area, double rent)
    {
        DKarta_VynosPronajate &row = card.GetVynosova()->Pronajate.emplace_back();
        row.kategorie = Residential;
        row.vymera = area;
        row.najem_m2_mesic = rent;
        return row;
    }
    static void addRoom(DKartaBase &card, quint32 kategorie, double area, double price)
    {
        DKarta_Vymery &areas = *card.GetVymery();
        areas.zap_plochy = false;
        areas.Ceny = {{kategorie, 0, price}};
        areas.Vymery.push_back({{.kategorie = kategorie, .vymera = area}});
    }
    static void valueShareOf(const PropertyKey &property, quint64 denominator)
    {
        g_Posudek.sheets->list.AddValuedOwner(property.territory, property.sheet, 1, 1, denominator);
        notices::send(Notice::ValuedShareChanged, {.property = property});
    }
    void dropFromSubject(const PropertyKey &property)
    {
        const auto found = g_Posudek.sheets->findProperty(property);
        g_Posudek.sheets->setValued(*found->sheet, found->property, false);
        valuationSteps().subjectChanged.run(g_Posudek);
    }

    PosudekMetodika &metodika = *g_Posudek.metodika;
};

} // namespace

TEST_F(AllCards, FollowTheSettings)
{
    lease(flatCard(), 50, 10).mena_kod = DKarta_VynosNajemce::EUR;
    metodika.KursEUR = 25;
    notices::send(Notice::CardDateChanged);
    EXPECT_EQ(flatCard().CenyRekap.VynosovaPrijem, 150'000);

    houseCard().Prostor.obestaveny_prostor = 800;
    houseCard().Prostor.zplocha = 200;
    houseCard().Nakladova.cena_m3 = 5000;
    metodika.budouci.Nakladova_jednotka = 1;
    notices::send(Notice::CardMethodsChanged);
    EXPECT_EQ(houseCard().CenyRekap.ReprodukcniHodnota, 1'000'000);

    ASSERT_TRUE(g_Posudek.Save());
    metodika.K2 = "poloha";
    notices::send(Notice::CardCoefficientsChanged);
    EXPECT_EQ(fieldCard().CenyRekap.K2, "poloha");
    EXPECT_TRUE(fieldCard().changed);
}

TEST_F(AllCards, CentralExpensesAreDividedAmongTheCurrentBuildings)
{
    lease(houseCard(), 100, 300);
    DKarta_VynosPronajate &larger = lease(buildingRightCard(), 300, 100);
    lease(flatCard(), 50, 200);
    const DKartaBase &future = *CreateFutureCard(g_DKarty, g_Posudek, houseCard(), CardKind::Building);
    metodika.VynosNaklady = {.kapitalizace_hromadne = true, .kapitalizace = 5, .vydaje_hromadne = true};
    metodika.VynosNaklady.Vydaje = {{"správa", DKarta_VynosVydaje::Amount, 0, 40'000},
                                    {"pojištění", DKarta_VynosVydaje::PerCentOfIncome, 1}};
    const auto shares = [this] {
        RecalculateAll(g_DKarty, g_Posudek);
        return std::pair(houseCard().CenyRekap.Vydaje_Sprava, buildingRightCard().CenyRekap.Vydaje_Sprava);
    };
    EXPECT_THAT(shares(), Pair(10'000, 30'000));
    EXPECT_TRUE(replacedExpenses(g_DKarty, metodika.VynosNaklady).empty());
    houseCard().Vynosova.Vydaje[0].vydaj_castka = 12'345;
    EXPECT_EQ(replacedExpenses(g_DKarty, metodika.VynosNaklady).size(), 1u) << "an own amount of the same name";
    EXPECT_EQ(houseCard().CenyRekap.VynosovaHodnota, (360'000 - 10'000 - 3'600) * 20);
    EXPECT_EQ(flatCard().CenyRekap.VynosovaHodnota, 120'000 * 20);
    EXPECT_EQ(future.CenyRekap.VynosovaHodnota, 360'000 * 20);

    metodika.VynosNaklady.vydaje_vypocet = 1;
    EXPECT_THAT(shares(), Pair(20'000, 20'000));
    larger.najem_m2_mesic = 400;
    EXPECT_THAT(shares(), Pair(8'000, 32'000));
    larger.vymera = houseCard().Vynosova.Pronajate[0].vymera = 0;
    EXPECT_THAT(shares(), Pair(0, 0));
}

TEST_F(AllCards, CentralExpensesAreBorneByWhatIsValued)
{
    lease(houseCard(), 100, 300);
    lease(buildingRightCard(), 300, 100);
    lease(flatCard(), 50, 200);
    metodika.VynosNaklady = {.vydaje_hromadne = true};
    metodika.VynosNaklady.Vydaje = {{"správa", DKarta_VynosVydaje::Amount, 0, 40'000},
                                    {"údržba", DKarta_VynosVydaje::PerCentOfIncome, 1},
                                    {"pojištění", DKarta_VynosVydaje::Amount}};
    const auto unborne = [this] { return namesOf(unborneExpenses(g_DKarty, metodika.VynosNaklady)); };
    notices::send(Notice::CardsRecalculate);
    EXPECT_EQ(houseCard().CenyRekap.Vydaje_Sprava, 10'000);
    dropFromSubject(buildingRight);
    EXPECT_EQ(houseCard().CenyRekap.Vydaje_Sprava, 40'000);
    EXPECT_EQ(buildingRightCard().CenyRekap.Vydaje_Sprava, 0);
    EXPECT_THAT(unborne(), IsEmpty());

    houseCard().Vynosova.Pronajate[0] = {};
    notices::send(Notice::CardsRecalculate);
    EXPECT_THAT(unborne(), ElementsAre("správa"));
    dropFromSubject(house);
    EXPECT_THAT(unborne(), ElementsAre("správa", "údržba"));
}

TEST_F(AllCards, AnOverviewsPropertiesAreValuedLikeOthers)
{
    constexpr quint32 batelov = 601144;
    g_Posudek.AddLVFiles(PosudekLVitem::Overview, {{SAMPLES_DIR "/overview.xml"}});
    StartLoad(g_Posudek);
    LV_Item &sheet = **std::ranges::find(g_Posudek.sheets->items, batelov, &LV_Item::KU_Kod);
    const PropertyKey parcel = sheet.key(&sheet.Parcely.front());
    const DKartaBase *card = provideCard(g_DKarty, g_Posudek, parcel);
    EXPECT_TRUE(card->inSubject);
    valuationSteps().subjectChanged.run(g_Posudek);
    EXPECT_TRUE(card->inSubject);
    dropFromSubject(parcel);
    EXPECT_FALSE(card->inSubject);
}

TEST_F(AllCards, TenantsAreOfferedOnceAndTheCardsOwnFirst)
{
    lease(houseCard(), 1, 1).najemce = "Pekárna";
    lease(houseCard(), 1, 1);
    lease(fieldCard(), 1, 1).najemce = "Statek";
    lease(flatCard(), 1, 1) = houseCard().Vynosova.Pronajate[0];
    flatCard().Vynosova.Pronajate[0].index = 1.2;
    lease(flatCard(), 1, 1) = houseCard().Vynosova.Pronajate[0];
    flatCard().Vynosova.Pronajate[1].smlouva_do = {31, 12, 2030};
    QStringList names;
    for (const DKarta_VynosNajemce &tenant : CollectTenants(g_DKarty, houseCard()))
        names << tenant.najemce;
    EXPECT_THAT(names, ElementsAre("Pekárna", "Statek", "Pekárna"));
}

TEST_F(AllCards, CategoriesCountOnceForEachValuedCard)
{
    const auto counts = [](const KategorieList &list) {
        std::vector<std::pair<quint32, int>> all;
        for (const KategorieListItem &item : list.items)
            all.emplace_back(item.kategorie, item.dataCards);
        return all;
    };
    for (const quint32 kategorie : {Residential, Storage, Residential})
        addRoom(houseCard(), kategorie, 10, 0);
    addRoom(flatCard(), Residential, 10, 0);
    addRoom(card<DKartaJednotka>(secondFlat), Catering, 10, 0);
    flatCard().Vynosova.Nepronajate = {{{.kategorie = NonResidential}}};
    fieldCard().Vynosova.Nepronajate = {{{.kategorie = 2}}};
    fieldCard().PorovnavaciP.Plocha2.druh = 200;
    fieldCard().PorovnavaciP.Plocha4.druh = 210;
    dropFromSubject(secondFlat);
    dropFromSubject(garden);

    CardCategories categories = BuildKategorie(g_DKarty);
    EXPECT_THAT(counts(categories.comparedRooms), ElementsAre(Pair(Residential, 2), Pair(Storage, 1)));
    EXPECT_THAT(counts(categories.unleasedRooms), ElementsAre(Pair(NonResidential, 1)));
    EXPECT_TRUE(categories.comparedLand.items.empty() && categories.unleasedLand.items.empty());

    metodika.soucasna.Porovnavaci_poz = metodika.soucasna.Vynosova_poz = 1;
    notices::send(Notice::CardMethodsChanged);
    categories = BuildKategorie(g_DKarty);
    EXPECT_THAT(counts(categories.comparedLand),
                ElementsAre(Pair(2, 1), Pair(200, 1), Pair(210, 0))); // the last is uncounted
    EXPECT_THAT(counts(categories.unleasedLand), ElementsAre(Pair(2, 1)));
}

TEST_F(AllCards, SumsTakeTheCardOfEachStateWithItsShare)
{
    addRoom(houseCard(), Residential, 100, 40'000);
    houseCard().Prostor.zplocha = 130;
    addRoom(flatCard(), Residential, 50, 60'000);
    addRoom(card<DKartaJednotka>(secondFlat), Residential, 70, 60'000);
    dropFromSubject(secondFlat);
    addRoom(*CreateFutureCard(g_DKarty, g_Posudek, houseCard(), CardKind::Building), Residential, 20, 50'000);
    notices::send(Notice::CardsRecalculate);
    valueShareOf(flat, 2);
    const auto sums = [](bool future) {
        const SubjectSums all = SumSubjectCardValues(g_DKarty, *g_Posudek.sheets, future);
        return std::array{all.prices.Cena, all.floorArea, all.builtUpArea};
    };
    EXPECT_THAT(sums(false), ElementsAre(5'500'000, 150, 130));
    EXPECT_THAT(sums(true), ElementsAre(7'500'000, 170, 130));

    EXPECT_FALSE(g_DKarty.FindCard(keyOf(house, true), metodika));
    metodika.CenaSB = true;
    EXPECT_TRUE(g_DKarty.FindCard(keyOf(house, true), metodika)->isFuture());
    EXPECT_EQ(g_DKarty.FindCard(keyOf(flat, true), metodika), &flatCard());

    houseCard().CenyRekap.SB_stav = DKarta_Ceny::BothStates;
    EXPECT_THAT(sums(true), ElementsAre(5'500'000, 150, 130));
    g_DKarty.Delete(CardKind::Building, keyOf(house));
    EXPECT_THAT(sums(true), ElementsAre(1'500'000, 50, 0));
}

TEST_F(AllCards, PledgesGetTheShareOfAPriceRoundedLast)
{
    addRoom(houseCard(), Residential, 100, 40'049);
    notices::send(Notice::CardsRecalculate);
    valueShareOf(house, 3);
    ASSERT_TRUE(g_Posudek.Save());
    reopen();
    const CardValues values = cardValues(g_DKarty, metodika);
    EXPECT_EQ(values(house.territory, house.id)->value, 1'335'000); // of 1 334 966.67
    houseCard().CenyRekap.Necenotvorna = true;
    EXPECT_TRUE(values(house.territory, house.id)->excluded);
    EXPECT_EQ(values(house.territory, house.id)->value, 0);
    EXPECT_FALSE(values(house.territory, 5));
}
