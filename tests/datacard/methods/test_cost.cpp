// Storeys, enclosed space, construction, age and the cost method.
#include "cards.h"

TEST(Storeys, AreOfferedFromTheBottomUp)
{
    QStringList texts;
    for (const ComboPodlaziItem &item : storeyChoices(2, 3, 1, true, true))
        texts << item.text;
    EXPECT_EQ(texts.join(' '), "základy 2.PP 1.PP 1.NP 2.NP 3.NP 1.podkroví zastřešení");
    EXPECT_EQ(storeyChoices(2, 3, 1).size(), 6u);
    EXPECT_EQ(FormatPodlaziKod(0), "");
}

TEST(Storeys, FormRanges)
{
    const struct {
        quint32 from, to;
        const char *count;
        std::vector<quint32> covered;
    } cases[] = {
        {0, 0, "", {}},
        {0, NP(1), "chyba", {}},
        {attic, 0, "1x", {attic}},
        {PP(1), NP(2), "3x", {PP(1), NP(1), NP(2)}},
        {NP(1), PP(2), "3x", {PP(2), PP(1), NP(1)}},
        {NP(3), NP(2), "2x", {NP(2), NP(3)}},
        {NP(1), attic, "chyba", {}},
    };
    for (const auto &range : cases) {
        EXPECT_EQ(storeyCountText(storeyCount(range.from, range.to)), range.count);
        std::vector<quint32> covered = {foundations, PP(2), PP(1), NP(1), NP(2), NP(3), attic, roof};
        std::erase_if(covered, [&](quint32 storey) { return !rangeCovers(range.from, range.to, storey); });
        EXPECT_EQ(covered, range.covered);
    }
}

TEST(EnclosedSpace, SumsTheRows)
{
    const struct {
        DKarta_Podlazi row;
        double volume, area;
    } cases[] = {
        {storeys(NP(1), NP(3), 3, 100), 900, 300}, {storeys(roof, 0, 2, 100, 0.5), 100, 0},
        {storeys(roof, 0, 2, 100, 0), 0, 0},       {storeys(attic, 0, 2, 100, 1.7), 200, 100},
        {storeys(NP(1), attic, 3, 100), 0, 0}, // an invalid range
    };
    DKarta_Prostor space{.vypocet = true};
    for (const auto &[row, volume, area] : cases) {
        space.Podlazi = {row};
        space.Recalculate();
        EXPECT_EQ(std::tie(space.obestaveny_prostor, space.zplocha), std::tie(volume, area));
        EXPECT_LE(space.Podlazi[0].koef, 1);
    }

    space.Podlazi = {storeys(NP(1), 0, 1, 10, 0, 0), storeys(NP(2), 0, 1, 20, 0, 1),
                     storeys(NP(1), NP(2), 1, 40, 0, 7)};
    space.Recalculate();
    EXPECT_EQ(std::tie(space.obestaveny_prostor_cast0, space.zplocha_cast3, space.zplocha_1NP), std::tuple(30, 80, 50));

    space = {.obestaveny_prostor_r = 850, .zplocha_1NP_r = 120, .zplocha_r = 230, .zplocha = 1};
    space.Recalculate();
    EXPECT_EQ(std::tie(space.obestaveny_prostor, space.zplocha_1NP, space.zplocha), std::tuple(850, 120, 230));
    EXPECT_EQ(space.GetZastavenaPlocha(NP(9)), 230);
}

TEST(CostMethod, OfABuilding)
{
    const DKarta_Prostor space{.obestaveny_prostor_cast0 = 600,
                               .obestaveny_prostor_cast1 = 400,
                               .obestaveny_prostor = 1000,
                               .zplocha_cast1 = 50,
                               .zplocha = 50};
    const struct {
        DKarta_Nakladova cost;
        bool byArea;
        double reproduction, value;
    } cases[] = {
        {{.cena_m3 = 5000, .cena_m3_cast0 = 9}, false, 5'500'000, 4'400'000},
        {{.cena_m3 = 5000, .pripojky_proc_set = true}, false, 5'000'000, 4'000'000},
        {{.casti_cena = true, .cena_m3_cast0 = 5000, .cena_m3_cast1 = 3000}, false, 4'620'000, 3'696'000},
        {{.casti_cena = true, .cena_m3_cast0 = 5000, .cena_m3_cast1 = 3000}, true, 165'000, 132'000},
        {{.cena_m3 = 24.75, .pripojky_proc_set = true}, true, 1238, 990},
    };
    for (auto [cost, byArea, reproduction, value] : cases) {
        EXPECT_EQ(cost.Calculate(space, 20, byArea, 10), value);
        EXPECT_EQ(cost.reprodukcni_hodnota, reproduction);
    }

    DKarta_Nakladova empty{.casti_cena = true, .cena_m3 = 5000};
    empty.Calculate({}, 0, false, 0);
    EXPECT_EQ(empty.cena_m3, 0);
}

TEST(CostMethod, OfLand)
{
    const struct {
        quint32 area, part;
        double value, average;
    } cases[] = {{1000, 200, 700'000, 700}, {1000, 1200, 1'500'000, 1500}, {0, 200, 0, 0}};
    for (const auto &[area, part, value, average] : cases) {
        DKarta_NakladovaP land{.cena_m2 = 500, .rozdelit = true, .cast_vymera = part, .cast_cena_m2 = 1500};
        EXPECT_EQ(land.Calculate(area), value);
        EXPECT_EQ(land.vecna_cena_m2, average);
        land.rozdelit = false;
        EXPECT_EQ(land.Calculate(area), area * 500);
    }
}

TEST(CostMethod, OfAUnitTakesTheChosenArea)
{
    using U = DKarta_Jedn_Nakladova;
    const DKarta_Vymery areas{.PodlahovaPlocha = 70, .PPHlavnichMistnosti = 60, .ZapocitatelnaPlocha = 65};
    for (const auto &[source, area] :
         {std::pair(U::FloorArea, 70), {U::MainRooms, 60}, {U::CountableArea, 65}, {U::EnteredArea, 10}}) {
        U unit{source, 10, 40'000};
        EXPECT_EQ(unit.Calculate(areas, 15), area * 34'000);
    }
}

TEST(Construction, BeginsWithTheStandardElementsAndSumsTheirCompletion)
{
    DKarta_Provedeni construction;
    construction.InitKonstrukce({.Konst = 1});
    construction.InitKonstrukce({});
    ASSERT_EQ(construction.Konstrukce.size(), 25u);
    EXPECT_EQ(construction.Konstrukce.back().ID, 1002u);
    DKarta_Provedeni_Konstrukce &walls = construction.Konstrukce[1];
    EXPECT_EQ(*walls.Popis, "Cihly, tvárnice, cihlové bloky");
    EXPECT_EQ(codeText(elementDescriptions(25), 2), "světelný a motorový rozvod ");

    walls.Dokonceno = 50;
    walls.Naklady = 400'000;
    construction.Konstrukce.back().Naklady = 25'000;
    construction.rozestavenost = DKarta_Provedeni::EnteredTotals;
    EXPECT_FALSE(construction.Recalculate());
    construction.rozestavenost = DKarta_Provedeni::ByElements;
    EXPECT_TRUE(construction.Recalculate());
    EXPECT_EQ(std::tie(construction.Dokonceno, construction.Naklady), std::tuple(90, 425'000u)); // 89.5
}

TEST(Condition, CountsWholeYears)
{
    const std::tuple<DKarta_TechStav, DateDMY, quint32> cases[] = {
        {{.Dokonceni = {15, 6, 2000}}, {14, 6, 2020}, 19},
        {{.Dokonceni = {15, 6, 2000}}, {15, 6, 2020}, 20},
        {{.Dokonceni = {15, 6, 2021}}, {15, 6, 2022}, 0}, // 365 days are less than a mean year
        {{.Dokonceni = {15, 6, 2030}}, {15, 6, 2020}, 0},
        {{.Dokonceni = {15, 6, 2000}}, {}, 0},
        {{.odhadem = true, .Dokonceni_odhad = 1990}, {1, 1, 2020}, 30},
        {{.odhadem = true, .Dokonceni_odhad = 2025}, {1, 1, 2020}, 0},
        {{.odhadem = true}, {1, 1, 2020}, 0},
    };
    for (auto [state, date, age] : cases) {
        EXPECT_EQ(state.UpdateStari(date), age != 0);
        EXPECT_EQ(state.stari, age);
    }
}
