// A whole card for each method. The figures were worked out by hand; the comments show how.
#include "cards.h"
#include "valuation/comparables.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "valuation/prices.h"

namespace {

struct WholeCard : testing::Test {
    WholeCard()
    {
        valuation.head->ke_dni = {30, 6, 2024};
        valuation.metodika->KursEUR = 25;
    }
    MetodikaCena &choice() { return valuation.metodika->soucasna; }

    // As at the opening of a valuation; after that nothing may change any more.
    void calculate(DKartaBase &card)
    {
        card.SyncWithOceneni(valuation);
        EXPECT_TRUE(card.RecalculateFully(valuation));
        card.changed = false;
        EXPECT_FALSE(card.SyncWithOceneni(valuation));
        EXPECT_FALSE(card.Recalculate(valuation));
        EXPECT_FALSE(card.changed);
    }

    // A sheet in the territory 600001 with one parcel.
    PosudekLVitem &addSheet(quint32 number, quint64 parcel)
    {
        LoadedSheets &sheets = *valuation.sheets;
        LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
        sheet.KU_Kod = 600001;
        sheet.LV_Cislo = number;
        sheet.Parcely.emplace_back().IdKN = parcel;
        return sheets.list.LV.emplace_back(PosudekLVitem{.KU = 600001, .LV = number});
    }

    PosudekData valuation;
};

// 1000 m³ at 5000 crowns.
DKartaStavba plainBuilding()
{
    DKartaStavba card;
    card.DK_Typ = CardType::Building;
    card.stavbaKN.IdKN = 7;
    card.Prostor.obestaveny_prostor_r = 1000;
    card.Prostor.zplocha_r = 320;
    card.Prostor.Recalculate();
    card.Nakladova.cena_m3 = 5000;
    return card;
}

} // namespace

TEST_F(WholeCard, HouseWithItsLandByCost)
{
    choice().Cena_typ = MetodikaCena::CostValue;
    valuation.metodika->pripojky_proc = 8;
    DKartaStavba card;
    card.DK_Typ = CardType::BuildingOnParcel;
    card.parcelaKN.VYMERA_PARCELY = 812;
    card.Prostor.vypocet = true;
    card.Prostor.Podlazi = {
        storeys(foundations, 0, 0.5, 120), // 60 m³
        storeys(PP(1), NP(2), 2.8, 110),   // 924
        storeys(attic, 0, 3, 110, 0.6),    // 198
        storeys(NP(1), 0, 2.5, 30, 0, 2),  // 75, the garage
    };
    card.Prostor.Recalculate();
    card.TechStav = {.Dokonceni = {1, 9, 1986}, .opotrebeni = 35};
    card.Nakladova = {.casti_cena = true,
                      .cena_m3_cast0 = 7250,
                      .cena_m3_cast1 = 3900,
                      .pripojky_opotrebeni_set = true,
                      .pripojky_opotrebeni = 45};
    card.NakladovaP = {.cena_m2 = 1450, .rozdelit = true, .cast_vymera = 112, .cast_cena_m2 = 300};
    calculate(card);

    const DKarta_Ceny &ceny = card.CenyRekap;
    EXPECT_EQ(card.TechStav.stari, 37u);
    EXPECT_DOUBLE_EQ(ceny.VecnaVymera, 1257);
    EXPECT_EQ(card.Prostor.zplocha, 470);
    EXPECT_EQ(ceny.zplocha_1NP, 140);
    EXPECT_EQ(card.Nakladova.cena_m3, 7050);            // (1182 × 7250 + 75 × 3900 = 8 862 000) / 1257
    EXPECT_EQ(ceny.ReprodukcniHodnota, 9'570'960);      // + 708 960 of connections
    EXPECT_EQ(ceny.VecnaHodnota, 6'150'228);            // 5 760 300 + 389 928
    EXPECT_EQ(ceny.VecnaJCena, 7614.13);                // 9 570 960 / 1257
    EXPECT_EQ(ceny.NakladovaParcelaHodnota, 1'048'600); // 700 × 1450 + 112 × 300
    EXPECT_TRUE(ceny.VecnaJCena_IsPrumer && ceny.NakladovaParcelaJCena_IsPrumer);
    EXPECT_EQ(ceny.Cena, 7'198'828);

    card.DK_Typ = CardType::Building; // whose land is another property
    EXPECT_TRUE(card.Recalculate(valuation));
    EXPECT_EQ(ceny.Cena, 6'150'228);
}

TEST_F(WholeCard, FlatByComparison)
{
    valuation.marketEvaluation->List = {median(category::Residential, 82'000)};
    DKartaJednotka card;
    card.DK_Typ = CardType::Unit;
    DKarta_Vymery &areas = card.Vymery;
    areas.zap_plochy = areas.K1 = true;
    areas.Vymery = {
        room(CountableType::Balcony, 10),
        room(MainRoom, 32.5),
        room(SlopedRoom, 18, 3),
        room(MainRoom, 6.5),
        room(CountableType::StorageOutside, 5),
        room(Stairs, 4, 0, NP(2)),
        room(CountableType::Terrace, 20),
        areaOf(category::Storage, 8),
        areaOf(category::ParkingPlace, 12.5, 1),
    };
    areas.Vymery[1].K1 = areas.Vymery[7].K1 = 0.9; // a countable row ignores it
    areas.Vymery[7].K2 = 3;                        // not switched on
    areas.Ceny = {
        {category::Residential, 0, 60'000}, {category::Storage, 0, 20'000}, {category::ParkingPlace, 0, 450'000}};
    areas.korekce_proc = -3.5;
    card.Prislusenstvi = {{.used = false, .cena = 600'000},
                          {.used = true, .cena = 180'000},
                          {.used = true, .vymera = 35, .cena_m2 = 2500.5}};
    card.Prislusenstvi.Predzahradka.Calculate();
    card.TechStav.opotrebeni = 12;
    card.Nakladova = {.vymera_zdroj = DKarta_Jedn_Nakladova::MainRooms, .cena_m2 = 48'000};
    calculate(card);

    const DKarta_Ceny &ceny = card.CenyRekap;
    // 32.5 + 15 + 6.5 + 2.5 = 56.5, and a fifth of that in place of the 15 m² of balcony and terrace
    EXPECT_DOUBLE_EQ(areas.ZapocitatelnaPlocha, 67.8);
    EXPECT_EQ(ceny.PorovnavaciPlocha, 116.5);
    EXPECT_EQ(std::tie(areas.PlochaBytova, areas.PlochaNebytova, areas.Stani_m2, areas.Stani_ks),
              std::tuple(96, 8, 12.5, 1u));
    EXPECT_EQ(ceny.PorovnavaciHodnota, 5'938'224); // (67.8 × 82 000 + 144 000 + 450 000) − 215 376
    EXPECT_NEAR(ceny.PorovnavaciCena, 50'971.88, 0.005);
    EXPECT_EQ(ceny.Cena, 6'205'742);               // + 180 000 + 87 518
    EXPECT_EQ(ceny.ReprodukcniHodnota, 2'928'000); // (96 − 10 − 20 − 5) × 48 000
    EXPECT_EQ(ceny.VecnaHodnota, 2'576'640);
    card.SetMetodikaCena(choice(), choice());
    EXPECT_TRUE(ceny.VecnaJednotka);
}

TEST_F(WholeCard, OfficeBuildingByIncome)
{
    choice().Cena_trzni_stavby = quint32(Method::Income);
    valuation.metodika->pripojky_proc = 10;
    valuation.rentEvaluation->List = {median(category::NonResidential, 210)};
    DKartaStavba card = plainBuilding();
    DKarta_Vynosova &income = card.Vynosova;

    auto shop = areaOf<DKarta_VynosPronajate>(category::NonResidential, 80);
    shop.najem_m2_mesic = 150;
    shop.smlouva_od = {1, 3, 2021};
    shop.indexace = DKarta_VynosNajemce::ByCSU;
    auto store = areaOf<DKarta_VynosPronajate>(category::Storage, 40);
    store.najem_zadane = true;
    store.najem_mesic = 500;
    store.mena_kod = DKarta_VynosNajemce::EUR;
    store.smlouva_od = {1, 1, 2015};
    store.uprava_najmu = {1, 7, 2022};
    store.indexace = DKarta_VynosNajemce::ByEurostat;
    auto office = areaOf<DKarta_VynosNepronajate>(category::NonResidential, 55.5);
    office.K2 = 0.85;
    office.K3 = 2;
    income.K2 = true;
    income.Pronajate = {shop, store};
    income.Nepronajate = {office};
    income.Ceny = {{category::NonResidential, 0, 100}};
    income.ztraty_neobsazenost_proc = 5;
    income.ztraty_slevy_proc = 2;
    using E = DKarta_VynosVydaje;
    income.Vydaje = {{"běžná údržba a opravy", E::PerCentOfReproduction, 0.8},
                     {"správa", E::PerCentOfIncome, 3},
                     {"pojištění", E::Amount, 0, 6000},
                     {"daň z nemovitosti", E::Amount, 0, 250},
                     {"Správa", E::Amount, 0, 1000}};
    income.kapitalizace = 5.5;
    calculate(card);

    const DKarta_Ceny &ceny = card.CenyRekap;
    EXPECT_EQ(income.Pronajate[0].najem_rok, 195'022); // 144 000 × 1.038 × 1.151 × 1.107 × 1.024
    EXPECT_EQ(income.Pronajate[1].najem_rok, 172'595); // 150 000 × 1.092 × 1.029 × 1.024
    EXPECT_EQ(income.nepronajate_prijem, 118'881);     // 55.5 × 210 × 0.85 × 12
    EXPECT_EQ(ceny.VynosovaPrijem, 486'498);
    EXPECT_EQ(ceny.VynosovaZtratyNeobsazenost, 24'325);
    EXPECT_EQ(ceny.VynosovaHrubyVynos, 452'930); // less 9 243 of discounts
    EXPECT_THAT((std::array{ceny.Vydaje_Udrzba, ceny.Vydaje_Sprava, ceny.Vydaje_Pojisteni, ceny.Vydaje_Dan,
                            ceny.Vydaje_Investice}),
                testing::ElementsAre(44'000, 14'600, 6000, 250, 1000));
    EXPECT_EQ(ceny.Cena, 7'037'818); // (452 930 − 65 850) / 5.5 %
    EXPECT_EQ(ceny.VynosovaPlocha, 175.5);
    EXPECT_EQ(ceny.VynosovaPronajato, 68);

    card.Nakladova.cena_m3 = 10'000;
    card.Recalculate(valuation);
    EXPECT_EQ(ceny.Vydaje_Udrzba, 44'000); // a single pass lags behind
    card.Recalculate(valuation);
    EXPECT_EQ(ceny.Vydaje_Udrzba, 88'000);
}

TEST_F(WholeCard, ParcelInPartsByComparison)
{
    choice().Porovnavaci_poz = 1;
    valuation.marketEvaluation->List = {median(category::ResidentialPlot, 1850.5)};
    DKartaParcela card;
    card.DK_Typ = CardType::Parcel;
    card.parcelaKN = {.DRUPOZ_KOD = 2, .VYMERA_PARCELY = 2345};
    card.PorovnavaciP.InitFromKN(card.parcelaKN);
    card.PorovnavaciP.PlochaZ.cena_m2 = 42.37;
    card.PorovnavaciP.Plocha1 = landPart(category::ResidentialPlot, 800, 1);
    card.PorovnavaciP.Plocha4 = landPart(category::OutdoorParkingPlace, 60, 150'000, 4);
    card.NakladovaP.cena_m2 = 100.1;
    calculate(card);

    const DKarta_Ceny &ceny = card.CenyRekap;
    EXPECT_EQ(ceny.Cena, 2'143'319.45); // 1485 × 42.37 + 800 × 1850.5 + 600 000
    EXPECT_EQ(ceny.PorovnavaciCena, 913.9955);
    EXPECT_TRUE(ceny.PorovnavaciCena_IsPrumer);
    EXPECT_EQ(std::tie(ceny.Porovnavaci_Stani_ks, ceny.Porovnavaci_Stani_m2), std::tuple(4u, 60));
    EXPECT_EQ(ceny.NakladovaParcelaHodnota, 234'735); // 234 734.5

    card.CenyRekap.PorovnavaciCena += 0.00004;
    EXPECT_FALSE(card.UpdateCeny());

    choice().Porovnavaci_poz = 0;
    EXPECT_TRUE(card.SyncWithOceneni(valuation));
    card.UpdateCeny();
    EXPECT_EQ(std::tie(ceny.Cena, ceny.Porovnavaci_Stani_ks), std::tuple(0, 0u));
}

TEST_F(WholeCard, LandIsAddedToAnUnregisteredBuildingAndDeductedOnDemand)
{
    DKartaStavba card = plainBuilding();
    card.DK_Typ = CardType::BuildingOnParcel;
    card.parcelaKN.VYMERA_PARCELY = 500;
    card.Vymery.Vymery = {areaOf(category::Storage, 100)};
    card.Vymery.Ceny = {{category::Storage, 0, 10'000}};
    card.PorovnavaciP.PlochaZ = landPart(13, 0, 800);
    card.PozOdpocet = {.Odpocet = true, .vymera = 150, .cena_m2 = 2000};
    card.PozOdpocet.Calculate();

    const struct {
        CardType type;
        quint64 buildingId;
        bool comparesLand, deducts;
        double price;
    } cases[] = {{CardType::BuildingOnParcel, 0, true, false, 1'400'000},
                 {CardType::BuildingOnParcel, 7, true, false, 1'000'000},
                 {CardType::BuildingOnParcel, 0, false, true, 700'000},
                 {CardType::BuildingOfRight, 0, true, false, 1'000'000}}; // on another's land
    for (const auto &[type, buildingId, comparesLand, deducts, price] : cases) {
        card.DK_Typ = type;
        card.stavbaKN.IdKN = buildingId;
        choice().Porovnavaci_poz = comparesLand;
        card.PozOdpocet.Odpocet = deducts;
        calculate(card);
        EXPECT_EQ(card.CenyRekap.Cena, price);
    }
}

TEST_F(WholeCard, PricedByAreaAndUnfinished)
{
    valuation.metodika->budouci.Nakladova_jednotka = 1;
    DKartaStavba card = plainBuilding();
    card.Provedeni = {.rozestavenost = DKarta_Provedeni::EnteredTotals, .Naklady = 150'000, .Dokonceno = 60};
    calculate(card);
    const DKarta_Ceny &ceny = card.CenyRekap;
    EXPECT_EQ(std::tie(ceny.VecnaVymera, ceny.ReprodukcniHodnota), std::tuple(320, 1'600'000));
    EXPECT_EQ(std::tie(ceny.Dokonceno, ceny.Naklady_na_dokonceni), std::tuple(60, 150'000));

    card.Provedeni.rozestavenost = DKarta_Provedeni::Finished;
    card.UpdateCeny();
    EXPECT_EQ(std::tie(ceny.Dokonceno, ceny.Naklady_na_dokonceni), std::tuple(100, 0));
}

TEST_F(WholeCard, RentsOfUnitsAndParcelsFollowTheAnalysis)
{
    DKartaJednotka unit;
    DKartaParcela parcel;
    valuation.rentEvaluation->List = {median(category::Storage, 50)};
    for (DKartaBase *card : std::initializer_list<DKartaBase *>{&unit, &parcel}) {
        card->GetVynosova()->Nepronajate = {areaOf<DKarta_VynosNepronajate>(category::Storage, 10)};
        card->GetVynosova()->Ceny = {{category::Storage, 0, 20}};
        calculate(*card);
        EXPECT_EQ(card->CenyRekap.VynosovaPrijem, 6000);
    }
}

TEST_F(WholeCard, KnowsWhichPricesCameFromAnAnalysisThatHasLostThem)
{
    using enum PriceOrigin;
    choice().Porovnavaci_poz = 1;
    DKartaStavba card; // not in the cadastre, so that its land is priced, too
    card.DK_Typ = CardType::BuildingOnParcel;
    card.parcelaKN = {.DRUPOZ_KOD = 2, .VYMERA_PARCELY = 500};
    card.PorovnavaciP.PlochaZ = landPart(2, 0, 40);
    card.Vymery.Vymery = {areaOf(category::Storage, 100)};
    card.Vymery.Ceny = {{category::Storage, 0, 1000}};
    card.Vynosova.Nepronajate = {areaOf<DKarta_VynosNepronajate>(category::Storage, 100)};
    card.Vynosova.Ceny = {{category::Storage, 0, 50}};
    calculate(card);
    const auto expect = [&](PriceOrigin origin, bool marksTheCard) {
        card.changed = false;
        card.Recalculate(valuation);
        EXPECT_THAT(
            (std::array{card.PorovnavaciP.PlochaZ.puvod, card.Vymery.Ceny[0].puvod, card.Vynosova.Ceny[0].puvod}),
            testing::Each(origin));
        EXPECT_EQ(card.changed, marksTheCard);
    };
    expect(Entered, false); // also in a card of the former version that has lost them long ago

    valuation.marketEvaluation->List = {median(2, 40), median(category::Storage, 1000)};
    valuation.rentEvaluation->List = {median(category::Storage, 50)};
    expect(Analysis, false);
    valuation.marketEvaluation->List.clear();
    valuation.rentEvaluation->List[0].cena_vyber = AnalyzaVyhodnoceniItem::Own; // and not typed yet
    expect(LostAnalysis, true);
    expect(LostAnalysis, false);
    card.PorovnavaciP.toggleLock();
    card.Vymery.Ceny_Lock = card.Vynosova.Ceny_Lock = false;
    expect(Entered, false);
    card.PorovnavaciP.toggleLock();
    card.Vymery.Ceny_Lock = card.Vynosova.Ceny_Lock = true;
    expect(Entered, false);
}

TEST_F(WholeCard, FieldsTakeThePriceOfTheirOwnSheet)
{
    addSheet(10, 900);
    addSheet(20, 800);
    valuation.marketEvaluation->List = {median(2, 40)};
    valuation.zemedelskeCeny->Metodika = ZemedelskePozemkyCeny::BySheet;
    valuation.zemedelskeCeny->Ceny = {{600001, 10, 2, 3, 25}, {600001, 20, 2, 3, -50}};
    const CardBasis basis(valuation);

    for (const auto &[parcel, price] : {std::pair(900, 50), {800, 20}, {850, 7}}) {
        DKarta_PorovnavaciP land{DKarta_PorovnavaciP::AgriculturalPrices, {.druh = 2, .ZPF = 3, .cena_m2 = 7}};
        EXPECT_EQ(land.Calculate(1000, parcel, basis), price != 7);
        EXPECT_EQ(land.porovnavaci_hodnota_parcela, 1000 * price);
    }
}

TEST_F(WholeCard, IsMarkedByWhatItsFileHolds)
{
    PosudekLVitem &entry = addSheet(10, 900);
    DKartaParcela card;
    card.DK_Typ = CardType::Parcel;
    card.KU = 600001;
    card.IdKN = 900;
    const auto isMarked = [&] {
        card.changed = false;
        card.SyncWithOceneni(valuation);
        return card.changed;
    };
    EXPECT_TRUE(isMarked());
    EXPECT_EQ(std::tie(card.ke_dni, card.KursEUR), std::tuple(DateDMY{30, 6, 2024}, 25));
    valuation.metodika->K2 = "poloha";
    EXPECT_TRUE(isMarked());
    valuation.metodika->budouci.Cena_trzni_ps = 1;
    EXPECT_TRUE(isMarked());

    entry.VL_LIST = {{1, 1, 2}};
    EXPECT_TRUE(isMarked());
    EXPECT_EQ(card.CenyRekap.withShare(100), 50);
    entry.VL_LIST = {{2, 1, 4}, {3, 1, 4}};
    EXPECT_FALSE(isMarked());
    EXPECT_EQ(card.CenyRekap.Podil_Text, "1 / 4 + 1 / 4");

    card.KU = 600002; // where no sheet lists that id
    card.SyncWithOceneni(valuation);
    EXPECT_EQ(card.CenyRekap.withShare(100), 50) << "as before";
}

TEST_F(WholeCard, KeepsItsOwnNamesOfCoefficients)
{
    DKartaJednotka card;
    card.CenyRekap.K1 = "výhled";
    valuation.metodika->K1 = "poloha";
    valuation.metodika->K2 = "stav";
    card.SyncWithOceneni(valuation);
    EXPECT_EQ(*card.CenyRekap.K1, "výhled");
    EXPECT_EQ(*card.CenyRekap.K2, "stav");
}
