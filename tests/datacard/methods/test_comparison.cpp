// The comparative method of rooms and of land.
#include "cards.h"
#include "valuation/open/openvaluation.h"

static DKarta_Vymery dwelling(std::vector<DKarta_Vymera_Item> rows)
{
    return {.zap_plochy = true, .Vymery = std::move(rows), .Ceny = {{category::Residential, 0, 50'000}}};
}

TEST(Areas, BalconiesCountAFifthAtMostWhereverTheyStand)
{
    const auto balcony = room(CountableType::Balcony, 30, 2);
    const std::pair<std::vector<DKarta_Vymera_Item>, double> cases[] = {
        {{room(MainRoom, 50), balcony}, 60},
        {{room(MainRoom, 100), balcony}, 114},
        {{balcony, room(MainRoom, 50), room(MainRoom, 50)}, 114},
        {{room(SlopedRoom, 20, 4), room(Stairs, 5), room(Stairs, 7, 0, NP(2))}, 21},
        {{room(MainRoom, 60), room(SlopedRoom, 12, 21)}, 60}, // the low part was mistyped
        {{balcony}, 0},
        {{}, 0},
    };
    for (const auto &[rows, countable] : cases) {
        DKarta_Vymery areas = dwelling(rows);
        areas.Calculate({});
        EXPECT_DOUBLE_EQ(areas.ZapocitatelnaPlocha, countable);
        EXPECT_EQ(areas.PorovnavaciHodnota, countable * 50'000);
    }
}

TEST(Areas, ARowTellsWhenOthersChangeWithIt)
{
    DKarta_Vymery areas = dwelling({room(MainRoom, 100), room(CountableType::Terrace, 30)});
    areas.Calculate({});
    DKarta_Vymera_Item &hall = areas.Vymery[0], &terrace = areas.Vymery[1];
    EXPECT_FALSE(hall.Calculate(areas, {}));

    hall.vymera = 50;
    EXPECT_TRUE(hall.Calculate(areas, {}));
    EXPECT_EQ(std::tie(terrace.z_vymera, terrace.hodnota, terrace.z_redukce), std::tuple(10, 500'000, true));

    hall.vymera = 100;
    EXPECT_TRUE(hall.Calculate(areas, {}));
    EXPECT_TRUE(terrace.Calculate(areas, {}));
    EXPECT_EQ(std::tie(terrace.z_vymera, terrace.z_redukce), std::tuple(15, false));

    terrace.kategorie = category::NonResidential;
    EXPECT_FALSE(terrace.Calculate(areas, {}));
    EXPECT_EQ(std::tie(terrace.z_typ_kod, terrace.z_calc_flag, terrace.z_koef), std::tuple(0u, 0u, 0));
}

TEST(Areas, LockedPricesFollowTheAnalysisWhereItHasOne)
{
    using Row = AnalyzaVyhodnoceniItem;
    const struct {
        bool locked;
        Row row;
        double price;
    } cases[] = {
        {true, median(100, 70), 70},
        {false, median(100, 70), 20},
        {true, {.kategorie_druh = 100, .cena_prumer = 80}, 20},
        {true, {.kategorie_druh = 100, .cena_vyber = Row::Own, .cena_user = 90}, 90},
    };
    for (const auto &[locked, row, price] : cases) {
        DKarta_Vymery areas{.Ceny_Lock = locked, .Ceny = {{100, 0, 10}, {100, 0, 20}}};
        EXPECT_EQ(areas.GetJCena(100, 0, {{row}})->jcena, price);
    }

    DKarta_Vymery areas{.Vymery = {areaOf(category::None, 5), areaOf(category::Hotel, 7)}};
    areas.Calculate({{median(category::Hotel, 1000)}});
    EXPECT_EQ(areas.Ceny.size(), 1u);
    EXPECT_EQ(std::tie(areas.PorovnavaciHodnota, areas.PorovnavaciPlocha), std::tuple(7000, 12));
}

TEST(Areas, AreSummedForReports)
{
    DKarta_Vymery areas{.Vymery = {areaOf(110, 10), areaOf(100, 20, 0, NP(2)), areaOf(100, 40)}};
    AreaSums table;
    EXPECT_FALSE(areas.BuildStoreySums(table, 100)); // a row on each storey
    EXPECT_EQ(table[0].vymera, 60);
    EXPECT_TRUE(areas.BuildStoreySums(table));
    EXPECT_EQ(std::tuple(*table[0].text, table[0].vymera, table[1].vymera, table.size()),
              std::tuple("CELKEM:", 70, 50, 3u));

    table = areas.BuildCategorySums();
    EXPECT_EQ(std::tuple(*table[0].text, table[1].vymera, table.size()), std::tuple("nebytové", 60, 2u));

    areas.Vymery[1].umisteni_ID = NP(1);
    EXPECT_FALSE(areas.BuildStoreySums(table));
}

TEST(Land, PartsGetWhatIsLeft)
{
    const PosudekData valuation;
    DKarta_PorovnavaciP land{.Plocha1 = landPart(category::None, 300, 9),
                             .Plocha3 = landPart(200, 600, 2),
                             .Plocha4 = landPart(210, 600, 0.08641975)};
    land.Calculate(1000, 0, valuation);
    EXPECT_EQ(std::tie(land.Plocha1.vymera, land.Plocha1.cena_m2, land.Plocha4.vymera, land.PlochaZ.vymera),
              std::tuple(0u, 0, 400u, 0u));
    EXPECT_EQ(std::tie(land.porovnavaci_hodnota_parcela, land.porovnavaci_cena_m2), std::tuple(1234.57, 1.2346));
    EXPECT_FALSE(land.isAverage());

    land.Plocha2 = landPart(category::OutdoorParkingPlace, 50, 150'000, 4);
    land.Calculate(0, 0, valuation);
    EXPECT_EQ(std::tie(land.porovnavaci_hodnota_parcela, land.porovnavaci_cena_m2), std::tuple(600'000, 0));
}

TEST(Land, TheRemainderBeginsAsTheCadastreSays)
{
    const std::tuple<KN_ParcelaBase, quint32, const char *> cases[] = {
        {{.DRUPOZ_KOD = 5}, 5, "zahrada"},
        {{.DRUPOZ_KOD = 14, .ZPVYPA_KOD = 19}, 14, "ostatní plocha - zeleň"},
        {{}, 99, ""},
    };
    for (const auto &[parcel, code, text] : cases) {
        DKarta_PorovnavaciP land;
        EXPECT_TRUE(land.InitFromKN(parcel));
        EXPECT_FALSE(land.InitFromKN({.DRUPOZ_KOD = 2}));
        EXPECT_EQ(std::tie(land.PlochaZ.druh, *land.PlochaZ.kategorie_txt), std::tie(code, text));
    }
}
