// What the loaded sheets tell the other parts of a valuation.
#include "foundation/bpej.h"
#include "valuation/access.h"
#include "valuation/open/commonproperties.h"
#include "valuation/open/farmland.h"
#include "valuation/open/registermatch.h"
#include "valuation/open/risktexts.h"
#include "valuation/risks.h"
#include "valuation/sheets.h"

#include <gtest/gtest.h>

static constexpr quint32 benice = 602582, lisen = 612405;

static LV_Item &addSheet(LoadedSheets &sheets, quint32 KU, quint32 LV)
{
    LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
    sheet.KU_Kod = KU;
    sheet.LV_Cislo = LV;
    return sheet;
}

static KN_JPV burdenOn(quint64 id, std::vector<quint32> parcels)
{
    KN_JPV relation;
    relation.HJPV_ID = id;
    for (const quint32 number : parcels)
        relation.Povinni.Parcely.emplace_back().par_cis = number;
    return relation;
}

TEST(LoadedSheets, TellWhatTheRightsOfAProceedingBurden)
{
    LoadedSheets sheets;
    for (const quint32 number : {10, 12}) {
        LV_Item &sheet = addSheet(sheets, benice, number);
        sheet.CastC = {burdenOn(1, {45, 46}), burdenOn(2, {45, 46}), burdenOn(3, {47})};
        sheet.CastD = {burdenOn(4, {48})};
        sheet.CastD.front().Povinni.Jednotky.emplace_back().jed_ident = 3;
        sheet.CastB1 = {burdenOn(5, {49})};
    }
    Rizika_LVC rights;
    const auto refer = [&rights](quint32 sheet, quint64 relation) {
        rights.ID.push_back({sheet, sheet, benice, relation});
    };
    EXPECT_EQ(FormatRightsText(rights, sheets), "");
    refer(10, 1);
    refer(10, 2); // burdens the same
    refer(10, 3);
    refer(11, 1); // on a sheet that isn't loaded
    refer(12, 99);
    refer(12, 4);
    refer(12, 5);
    EXPECT_EQ(FormatRightsText(rights, sheets), "LV 10, KÚ Benice\r\nParcela: 45, Parcela: 46\r\nParcela: 47\r\n"
                                                "LV 11, KÚ Benice\r\n"
                                                "LV 12, KÚ Benice\r\nParcela: 48\r\nJednotka: 3/0\r\nParcela: 49");
}

TEST(LoadedSheets, ValueTheSharesOfOwnersAlone)
{
    constexpr quint32 ownership = 30, stateOffice = 92, trustFund = 194, trustee = 193, ownersOfPlots = 221;
    enum Person : quint64 { State = 1, Office, Jan, Eva };
    const auto listed = [](quint64 id, quint32 type, quint64 numerator, quint64 denominator) {
        return KN_Vlastnik{{.id = id}, type, numerator, denominator};
    };
    const struct {
        std::vector<KN_Vlastnik> people;
        std::vector<quint64> chosen;
        QString text;
        double share;
    } cases[] = {
        {{listed(State, ownership, 1, 6), listed(Jan, ownership, 5, 6), listed(Office, stateOffice, 1, 6)},
         {State, Office},
         "1 / 6",
         1 / 6.0},
        {{listed(Jan, ownership, 1, 2), listed(State, trustFund, 1, 2), listed(Office, trustee, 1, 2)},
         {Jan},
         "1 / 2",
         0.5},
        {{listed(Jan, ownersOfPlots, 1, 8), listed(Eva, ownersOfPlots, 7, 8)}, {Jan}, "1 / 8", 1 / 8.0},
        {{listed(Jan, ownership, 1, 2), listed(Jan, ownership, 1, 4), listed(Eva, ownership, 1, 4)},
         {Jan},
         "3 / 4",
         0.75},
        {{listed(Jan, ownership, 1, 6)}, {Jan}, "1 / 6", 1 / 6.0}, // an extract of a part
        {{listed(Jan, ownership, 1, 3), listed(Eva, ownership, 2, 3)}, {Jan, Eva}, "", 1},
    };
    for (const auto &each : cases) {
        LoadedSheets sheets;
        LV_Item &sheet = addSheet(sheets, benice, 1);
        sheet.Vlastnici = each.people;
        PosudekLVitem &entry = sheets.list.LV.emplace_back();
        entry.KU = benice;
        entry.LV = 1;
        for (const quint64 person : each.chosen)
            sheets.list.AddValuedOwner(benice, 1, person, 1, 6);
        const ValuedShare valued = LoadedSheets::GetValuedShare(sheet);
        EXPECT_EQ(valued.text, each.text);
        EXPECT_DOUBLE_EQ(valued.share, each.share);
        EXPECT_EQ(valued.valuedOwners, each.text.isEmpty() ? 0 : 1);
    }
}

TEST(LoadedSheets, ValueAPersonsSharesOnAllSheetsAtOnce)
{
    LoadedSheets sheets;
    const auto addOwned = [&sheets](quint32 number, std::vector<quint64> owners) {
        LV_Item &sheet = addSheet(sheets, benice, number);
        PosudekLVitem &entry = sheets.list.LV.emplace_back();
        entry.KU = benice;
        entry.LV = number;
        for (const quint64 id : owners) {
            KN_Vlastnik &owner = sheet.Vlastnici.emplace_back();
            owner.id = id;
            owner.TYP_VZTAHU = KN_Vlastnik::VlastnickePravo;
            owner.citatel = 1;
            owner.jmenovatel = owners.size();
        }
    };
    constexpr quint64 anna = 7, jan = 8, eva = 9;
    addOwned(1, {anna});
    addOwned(2, {anna, jan});
    addOwned(3, {jan, eva});
    addOwned(4, {anna, jan, eva});
    sheets.list.AddValuedOwner(benice, 2, jan, 1, 2);
    EXPECT_EQ(sheets.unvaluedShares(anna),
              QStringList({"LV 2 Benice  1/2  (s dosud vybranými: 1 / 2 + 1 / 2, tedy celek)", "LV 4 Benice  1/3"}));

    sheets.valueAllShares(anna);
    EXPECT_EQ(sheets.list.LV[0].VL_LIST.size(), 0u) << "a sole owner needs no choice";
    EXPECT_EQ(sheets.list.LV[1].VL_LIST.size(), 0u) << "all owners are the same as no choice";
    EXPECT_EQ(sheets.list.LV[3].VL_LIST.size(), 1u);
}

TEST(LoadedSheets, ValueOnceWhatExtractsOfDifferentDatesList)
{
    constexpr quint64 garden = 1, house = 2, field = 3;
    LoadedSheets sheets;
    const auto add = [&sheets](quint32 number, int day, std::vector<quint64> parcels) {
        LV_Item &sheet = addSheet(sheets, benice, number);
        sheet.Platnost = QDate(2026, 9, day).startOfDay();
        for (const quint64 id : parcels)
            sheet.Parcely.emplace_back().IdKN = id;
        PosudekLVitem &entry = sheets.list.LV.emplace_back();
        entry.KU = benice;
        entry.LV = number;
    };
    add(1, 15, {garden, house});
    add(2, 16, {house, field});
    add(3, 16, {field});
    const auto valued = [&sheets] {
        std::vector<std::vector<quint64>> lists;
        for (const PosudekLVitem &entry : sheets.list.LV)
            lists.push_back(entry.NEM_LIST);
        return lists;
    };
    using Lists = std::vector<std::vector<quint64>>;
    const auto any = [](const PropertyPointer &) { return true; };

    const NamedProperties leftOut = valueAll(sheets, any);
    EXPECT_EQ(valued(), (Lists{{garden}, {house, field}, {field}})) << "those of one date are left to the appraiser";
    ASSERT_EQ(leftOut.size(), 1u);
    EXPECT_EQ(leftOut[0].first, sheets.items[0]->key());
    EXPECT_EQ(leftOut[0].second.size(), 1);
    std::vector<RepeatedProperties> repeated = repeatedProperties(sheets);
    ASSERT_EQ(repeated.size(), 1u);
    EXPECT_EQ(repeated[0].sheetNames(), "LV 2, LV 3 Benice");
    EXPECT_FALSE(repeated[0].areOfDifferentDates());

    sheets.setValued(*sheets.items[0], &sheets.items[0]->Parcely[1], true);
    sheets.setValued(*sheets.items[1], &sheets.items[1]->Parcely[0], false);
    valueAll(sheets, any);
    EXPECT_EQ(valued(), (Lists{{garden, house}, {field}, {field}})) << "the choice of the older one stays";

    EXPECT_EQ(passOn(sheets, *sheets.items[0]).size(), 1u);
    EXPECT_EQ(valued()[1], (std::vector<quint64>{field, house}));
    EXPECT_TRUE(passOn(sheets, *sheets.items[2]).empty());
}

TEST(LoadedSheets, AreMostlyInTheTerritoryWithMostBuildingsOrElseMostLand)
{
    using Valued = std::pair<int, quint32>; // houses and square metres without one
    const struct {
        Valued inBenice, inLisen;
        quint32 main;
    } cases[] = {
        {{3, 100}, {1, 9000}, benice}, {{1, 9000}, {1, 100}, lisen}, {{0, 9000}, {1, 0}, lisen},
        {{0, 9000}, {0, 100}, benice}, {{0, 100}, {0, 100}, lisen},  {{0, 0}, {0, 0}, benice},
    };
    for (const auto &given : cases) {
        LoadedSheets sheets;
        for (const auto &[KU, valued] : {std::pair(benice, given.inBenice), std::pair(lisen, given.inLisen)}) {
            LV_Item &sheet = addSheet(sheets, KU, 1);
            sheet.Parcely.resize(std::size_t(valued.first) + 1);
            for (KN_Parcela_Ex &parcel : sheet.Parcely) {
                parcel.inSubject = true;
                parcel.SOUCASTI_STAVBA.IdKN = &parcel != &sheet.Parcely.back();
            }
            sheet.Parcely.back().VYMERA_PARCELY = valued.second;
        }
        EXPECT_EQ(sheets.GetMainKU(), given.main) << &given - cases;
    }
}

TEST(LoadedSheets, LieOnTheMapsOfTheirAccessRoutes)
{
    LoadedSheets sheets;
    addSheet(sheets, benice, 10).subjectBox = {{1000, 1000}, {1100, 1200}};
    addSheet(sheets, benice, 12);
    addSheet(sheets, lisen, 1).subjectBox = {{5000, 1100}, {5100, 1300}};

    constexpr double margin = 20 * 1.5557; // a metre on the ground is longer on the map
    const struct {
        quint32 KU1, KU2;
        geo::Box box;
    } cases[] = {
        {0, benice, {}},
        {7, 0, {}},
        {benice, 7, {{1000 - margin, 1000 - margin}, {1100 + margin, 1200 + margin}}},
        {7, lisen, {{5000 - margin, 1100 - margin}, {5100 + margin, 1300 + margin}}},
        {benice, lisen, {{1000 - margin, 1000 - margin}, {5100 + margin, 1300 + margin}}},
    };
    for (const auto &[KU1, KU2, box] : cases) {
        Pristup route;
        route.KU1 = KU1;
        route.KU2 = KU2;
        route.auto_box = {{1, 2}, {3, 4}};
        ComputeMapBox(route, sheets);
        EXPECT_DOUBLE_EQ(route.auto_box.min.x, box.min.x) << KU1 << ' ' << KU2;
        EXPECT_DOUBLE_EQ(route.auto_box.min.y, box.min.y);
        EXPECT_DOUBLE_EQ(route.auto_box.max.x, box.max.x);
        EXPECT_DOUBLE_EQ(route.auto_box.max.y, box.max.y);
    }
}

TEST(LoadedSheets, TakeTheMapsOfAccessRoutesWithThem)
{
    LoadedSheets sheets;
    geo::Box &subject = addSheet(sheets, benice, 10).subjectBox;
    Pristupy routes{.list = {{.KU1 = benice, .auto_box = {{1, 2}, {3, 4}}}}};
    const Pristup &route = routes.list[0];
    placeAccessRoutes(routes, sheets); // the register tells no place
    EXPECT_FALSE(routes.changed);
    EXPECT_EQ(route.mapBox(), (geo::Box{{1, 2}, {3, 4}}));

    subject = {{1000, 1000}, {1100, 1200}};
    placeAccessRoutes(routes, sheets);
    EXPECT_TRUE(std::exchange(routes.changed, false));
    EXPECT_TRUE(geo::within(subject.min, route.mapBox()) && geo::within(subject.max, route.mapBox()));

    subject.max.x += 0.005; // as a file rounds it
    placeAccessRoutes(routes, sheets);
    EXPECT_FALSE(routes.changed);
    routes.list[0].is_user_box = 1;
    routes.list[0].user_box = {{5, 6}, {7, 8}};
    subject = {{5000, 5000}, {5100, 5200}};
    placeAccessRoutes(routes, sheets);
    EXPECT_EQ(route.mapBox(), routes.list[0].user_box);
}

TEST(LoadedSheets, SumTheValuedFarmlandByKindAndClass)
{
    constexpr quint32 arable = 2, grassland = 7, wood = 10, bestSoil = 10100, unlistedSoil = 99999;
    ASSERT_EQ(GetBpejProtectionClass(bestSoil), 1u);
    LoadedSheets sheets;
    const auto addField = [](LV_Item &sheet, quint32 kind, std::vector<KN_Bpej> soils) {
        KN_Parcela_Ex &parcel = sheet.Parcely.emplace_back();
        parcel.inSubject = true;
        parcel.DRUPOZ_KOD = kind;
        parcel.BONITY_BPEJ = std::move(soils);
    };
    LV_Item &first = addSheet(sheets, lisen, 1), &overview = addSheet(sheets, lisen, 3);
    overview.source = SheetSource::Overview;
    addField(overview, arable, {{bestSoil, 9000}});
    addField(first, grassland, {{bestSoil, 5}});
    addField(first, arable, {{bestSoil, 100}, {unlistedSoil, 30}});
    addField(first, wood, {{bestSoil, 7000}});
    addField(addSheet(sheets, lisen, 2), arable, {{bestSoil, 200}});
    addField(addSheet(sheets, benice, 1), arable, {{bestSoil, 400}});

    ZemedelskePozemkyCeny prices;
    using Rows = std::vector<std::array<quint32, 5>>;
    const auto rows = [&] {
        BuildZPozemkySummary(prices, sheets);
        Rows all;
        for (const ZPCena &row : prices.Ceny)
            all.push_back({row.KATUZE_KOD, row.CISLO_TEL, row.DRUPOZ_KOD, row.ZPF, row.vymera});
        return all;
    };
    EXPECT_EQ(rows(), (Rows{{0, 0, 2, 0, 30}, {0, 0, 2, 1, 700}, {0, 0, 7, 1, 5}}));
    prices.Ceny[2].koeficient = 15;
    first.Parcely[0].inSubject = false;
    EXPECT_EQ(rows(), (Rows{{0, 0, 2, 0, 30}, {0, 0, 2, 1, 700}, {0, 0, 7, 1, 0}}));
    EXPECT_EQ(prices.Ceny[2].koeficient, 15);

    prices = {.Metodika = ZemedelskePozemkyCeny::ByTerritory};
    EXPECT_EQ(rows(), (Rows{{benice, 0, 2, 1, 400}, {lisen, 0, 2, 0, 30}, {lisen, 0, 2, 1, 300}}));
    prices = {.Metodika = ZemedelskePozemkyCeny::BySheet};
    EXPECT_EQ(rows(),
              (Rows{{benice, 1, 2, 1, 400}, {lisen, 1, 2, 0, 30}, {lisen, 1, 2, 1, 100}, {lisen, 2, 2, 1, 200}}));
}
