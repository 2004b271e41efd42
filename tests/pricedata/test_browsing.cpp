#include "pricedata/groups.h"
#include "pricedata/loaded.h"
#include "pricedata/sorting.h"
#include "sales.h"
#include "support/price_samples.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using Indices = std::vector<quint32>;
using Member = PriceGroup::Member;

static int idOf(const std::vector<FilterRow> &rows, const QString &text)
{
    for (const FilterRow &row : rows)
        if (const int id = row.text == text ? row.id : idOf(row.children, text))
            return id;
    return 0;
}

TEST(PriceBrowsing, FiltersByTheTickedRows)
{
    const PriceFolders place;
    setLoadedPriceData({{
        sale({parcel(2), parcel(2)}),
        sale({parcel(2), parcel(0)}),
        sale({parcel(2), parcel(25)}),
        sale({parcel(5), builtParcel(BuildingUse::FamilyHouse)}),
        sale({building(BuildingUse::FamilyHouse)}),
        sale({unit(UnitUse::Flat), unit(UnitUse::Garage)}),
        sale({parcel(2), buildingRight()}),
        sale({}),
    }});
    const char *arable = "orná půda  (5)", *houses = "rodinný dům  (2)", *rights = "Práva stavby  (1)";
    const struct {
        PriceFilter::Mode mode;
        QStringList ticked;
        Indices shown;
        quint32 landKind;
    } cases[] = {
        {PriceFilter::Any, {}, {}, 0},
        {PriceFilter::Any, {"Parcely  (9)", "Stavby  (2)", "Jednotky  (2)"}, {}, 0},
        {PriceFilter::Any, {arable}, {0, 1, 2, 6}, 0},
        {PriceFilter::Any, {houses, "byt  (1)", rights}, {3, 4, 5, 6}, 0},
        {PriceFilter::Only, {arable}, {0, 2, 7}, 2},
        {PriceFilter::Only, {arable, rights}, {0, 2, 6, 7}, 2},
        {PriceFilter::Only, {arable, houses}, {0, 2, 4, 7}, 0},
        {PriceFilter::Only, {arable, "byt  (1)"}, {0, 2, 7}, 0},
        {PriceFilter::Only, {"zahrada  (1)", "zastavěná plocha a nádvoří  (1)"}, {3, 7}, 0},
    };
    for (const auto &expected : cases) {
        SCOPED_TRACE(&expected - cases);
        PriceFilter filter;
        filter.mode = expected.mode;
        for (const QString &text : expected.ticked) {
            const int id = idOf(filterRows(g_CenoveUdajeCounts), text);
            ASSERT_NE(id, 0) << qPrintable(text);
            filter.want(id);
        }
        filterLoadedPriceData(filter, codeOfText(priceOrders, "cena"));
        EXPECT_EQ(g_CenoveUdajeShown, expected.shown);
        EXPECT_EQ(filter.exportLandKind(), expected.landKind);
    }

    selectLoadedPriceRecord(7);
    selectLoadedPriceRecord(3);
    std::vector<int> states;
    for (const KN_CenovyUdaj &record : g_CenoveUdaje.records)
        states.push_back(record.Stav);
    EXPECT_THAT(states, ElementsAre(0, 0, 0, 2, 0, 0, 0, 1));
}

TEST(PriceBrowsing, SortsInEachOrder)
{
    using enum SaleKind;
    const auto record = [](quint32 KU, SaleKind kind, quint64 price, double perMetre, const char *label) {
        return KN_CenovyUdaj{.KU = KU, .Rizeni_V = label, .cena = price, .TypCU = kind, .JednotkovaCena = perMetre};
    };
    const KN_CenoveUdaje sales{{
        record(prachatice, Flat, 300, 1.5, "V-9/2020"),
        record(prachatice, Flat, 100, 4.5, "V-10/2020"),
        record(abertamy, Land, 200, 3.5, "V-1/2021"),
        record(abertamy, Flat, 5'000'000'000, 2.5, "V-1/2020"),
        record(prachatice, Land, 50, 0, "V-1/2020"),
    }};
    const std::map<QString, Indices> expected = {
        {"KÚ, typ, cena", {3, 2, 1, 0, 4}}, {"KÚ, typ, cena/m2", {3, 2, 0, 1, 4}}, {"KÚ, cena", {2, 3, 4, 1, 0}},
        {"KÚ, cena/m2", {3, 2, 4, 0, 1}},   {"typ, cena", {1, 0, 3, 4, 2}},        {"typ, cena/m2", {0, 3, 1, 4, 2}},
        {"cena", {4, 1, 2, 0, 3}},          {"cena/m2", {4, 0, 3, 2, 1}},          {"řízení", {3, 4, 2, 1, 0}},
    };
    for (const IdText &order : priceOrders) {
        Indices indices = {4, 3, 2, 1, 0};
        sortPriceRecords(indices, sales, order.id);
        EXPECT_EQ(indices, expected.at(order.text)) << order.text;
    }
}

static Property placed(Property property, quint64 id, double x = 5)
{
    property.IdKN = id;
    property.Box = x ? geo::Box{{x, 1}, {x + 1, 2}} : geo::Box();
    return property;
}

static KN_CenoveUdaje shownSales(const std::vector<std::vector<Property>> &all)
{
    KN_CenoveUdaje sales;
    for (const auto &properties : all) {
        sales.records.push_back(sale(properties));
        sales.records.back().Listina_id = sales.records.size();
        sales.records.back().Stav = KN_CenovyUdaj::Shown;
    }
    return sales;
}

TEST(PriceBrowsing, GroupsWhatTheMapShowsByProperty)
{
    const geo::Box map{{-10, -10}, {10, 10}};
    const Property flat = placed(unit(UnitUse::Flat), 1), garage = placed(unit(UnitUse::Garage), 2);
    std::vector<std::vector<Property>> all = {
        {placed(parcel(2), 3, 10), placed(parcel(2), 4, 11), placed(parcel(2), 5, 0)}, {placed(parcel(2), 6)}};
    all.insert(all.end(), 12, {flat, garage});
    KN_CenoveUdaje sales = shownSales(all);
    sales.records[1].Stav = KN_CenovyUdaj::FilteredOut;
    sales.records[13].Stav = KN_CenovyUdaj::Selected;

    const auto groups = GroupCenoveUdajeInBox(sales, map);
    ASSERT_EQ(groups.size(), 2);
    EXPECT_EQ(std::tuple(groups[0].key, groups[0].count, groups[0].selected), std::tuple(3, 1, false));
    EXPECT_EQ(std::tuple(groups[1].key, groups[1].count, groups[1].selected), std::tuple(ownHouse, 12, true));
    ASSERT_EQ(groups[1].members.size(), 10);
    EXPECT_EQ(groups[1].members[9], (Member{11, 0}));

    all.clear();
    for (quint64 id = 0; id < 5010; ++id)
        all.push_back({placed(parcel(2), 1 + id % 5005)});
    const auto many = GroupCenoveUdajeInBox(shownSales(all), map);
    EXPECT_EQ(many.size(), 5000);
    EXPECT_EQ(many[0].count, 2);
}

TEST(PriceBrowsing, FindsOtherSalesOfTheSameProperties)
{
    const auto unitIn = [](quint64 house, quint64 id) {
        return Property{.IdKN = id, .typ = Property::Unit, .vyuziti_kod = id == 20 ? 1u : 3u, .IsknBudovaId = house};
    };
    const Property garden = placed(parcel(5), 10);
    KN_CenoveUdaje sales = shownSales({
        {placed(parcel(5), 11), garden},
        {garden, unitIn(ownHouse, 20), unitIn(0, 21)},
        {unitIn(ownHouse, 22)},
        {unitIn(0, 23)},           // in another house that the register doesn't know either
        {placed(building(7), 10)}, // another kind with the same id
        {garden},                  // the same deed, in the archive of a neighbour
        {garden},                  // not shown
    });
    sales.records[5].Listina_id = sales.records[1].Listina_id;
    sales.records[5].KU = starePrachatice;

    const PriceGroup related = relatedSales(sales, 1, Indices{5, 4, 3, 2, 1, 0});
    EXPECT_EQ(related.key, 20);
    EXPECT_THAT(related.members, ElementsAre(Member{1, 1}, Member{2, 0}, Member{0, 1}));
    EXPECT_THAT(salesOfProperty(sales, prachatice, 10).members,
                ElementsAre(Member{0, 1}, Member{1, 0}, Member{4, 0}, Member{6, 0}));

    KN_CenovyUdaj &acrossTheBorder = sales.records[0];
    acrossTheBorder.Nemovitosti[0].katuzeKod = starePrachatice;
    acrossTheBorder.Nemovitosti[1].katuzeKod = prachatice;
    acrossTheBorder.Classify();
    EXPECT_THAT(salesOfProperty(sales, starePrachatice, 11).members, ElementsAre(Member{0, 0}));
    EXPECT_THAT(salesOfProperty(sales, prachatice, 11).members, ElementsAre(Member{0, 0}));
    EXPECT_THAT(salesOfProperty(sales, starePrachatice, 20).members, ElementsAre());
}
