// What is highlighted for a choice elsewhere, what a click selects, and what is found by its number.
#include "map/layers/fixture.h"
#include "map/layers/picking.h"
#include "map/layers/search.h"
#include "map/layers/showing.h"

struct Selecting : MapFixture {
    bool show(const PropertyKey &key) { return OnShowLvItemOnMap(state, *g_Posudek.sheets, key); }
    // In the middle of a map of usual size.
    void click(const geo::Point &point, int zoom = 18)
    {
        QRect shown(0, 0, 900, 600);
        shown.moveCenter(worldPixel(point, zoom));
        selectAt(state, *g_Posudek.sheets, point, TileWindow::around(zoom, shown));
    }
};

TEST_F(Selecting, EveryKindOfPropertyIsShownAndCanBeClicked)
{
    for (const char *name : {"burdened_house.xml", "block_of_flats.xml", "building_right.xml"})
        load(name);
    LV_Item &house = *g_Posudek.sheets->find(765546, 101), &flats = *g_Posudek.sheets->find(715174, 5502),
            &right = *g_Posudek.sheets->find(612405, 3188);
    const CUZK_RUIAN_Parcela &shedLand = record(house, house.Stavby[0].ParcelyStavby[0]);
    const struct {
        PropertyKey key;
        const CUZK_RUIAN_Parcela &land;
        bool isObject;
        std::size_t parcels;
    } cases[] = {
        {house.key(&house.Parcely[0]), record(house, house.Parcely[0]), true, 0},
        {house.key(&house.Stavby[0]), shedLand, false, 0},
        {flats.key(&flats.Jednotky[0]), record(flats, flats.Jednotky[0].Parcely[0]), false, 2},
        {right.key(&right.PravaStavby[0]), record(right, right.PravaStavby[0].PARCELY[0]), false, 2},
    };
    for (const auto &[key, land, isObject, parcels] : cases) {
        SCOPED_TRACE(int(key.kind));
        state.show_subject = false;
        ASSERT_TRUE(show(key));
        EXPECT_TRUE(state.show_subject);
        EXPECT_EQ(state.highlight, Highlight::Listed);
        EXPECT_EQ(state.isHighlightedObject(land), isObject);
        EXPECT_EQ(state.highlight_parcels.size(), parcels);
        EXPECT_EQ(state.highlight_buildings.size(), 1u);
        EXPECT_TRUE(within(land.Pos, state.center_box.value()));

        state.center_box.reset();
        click(land.Pos);
        EXPECT_EQ(g_Selected.property, key);
        EXPECT_EQ(state.highlight, Highlight::Listed);
        EXPECT_FALSE(state.center_box);
    }
    click(SampleTerritories::yardOf(shedLand));
    EXPECT_FALSE(g_Selected.property.isSet()) << "the land under the shed is somebody else's";
}

TEST_F(Selecting, WhatHasNoPlaceOpensNoMapAndMovesNone)
{
    LV_Item &farm = load("farm.xml");
    ASSERT_TRUE(show(farm.key(&farm.Parcely[0])));
    state.center_box.reset();
    EXPECT_FALSE(show(farm.key(&farm.ParcelyZE[0])));
    EXPECT_EQ(state.highlight, Highlight::None);

    LV_Item &flats = load("block_of_flats.xml");
    g_RuianManager.ReleaseAll();
    EXPECT_TRUE(show(flats.key(&flats.Jednotky[0])));
    EXPECT_FALSE(state.center_box);
}

TEST_F(Selecting, ASheetShowsItsLegalRelationsAndSalesTakeTheirPlace)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    sell({&street(sheet)});
    EXPECT_FALSE(showPriceRecordOnMap(state, 0, false));
    EXPECT_FALSE(state.center_box);
    ASSERT_TRUE(show(sheet.key(PropertyKind::SheetSubject)));
    EXPECT_FALSE(state.show_legal);
    EXPECT_EQ(state.center_box, sheet.allBox);
    ASSERT_TRUE(show(sheet.key()));
    EXPECT_TRUE(state.show_legal);
    EXPECT_TRUE(showPriceRecordOnMap(state, 1, true));
    EXPECT_FALSE(state.show_legal);
    EXPECT_EQ(state.center_box, sheet.relationsBox) << "there is no such record";
    EXPECT_TRUE(showPriceRecordOnMap(state, 0, false));
    EXPECT_EQ(state.center_box, street(sheet).box);
}

TEST_F(Selecting, BesideTheSubjectAClickTakesSalesAndAnyParcel)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    const CUZK_RUIAN_Parcela &built = record(sheet, sheet.Parcely[0]);
    sell({&street(sheet), &built});
    state.show_prices = true;
    click(built.Pos);
    EXPECT_TRUE(g_Selected.prices.members.empty());
    EXPECT_FALSE(g_Selected.ruianParcel);

    state.show_subject = false;
    click(built.Pos);
    EXPECT_FALSE(g_Selected.property.isSet());
    EXPECT_EQ(g_Selected.prices.members.at(0).record, 1u);
    EXPECT_EQ(g_Selected.ruianParcel.value().Id, built.Id);
    EXPECT_EQ(state.highlight, Highlight::Picked);
    EXPECT_EQ(state.highlight_buildings.size(), 1u);

    sell({&street(sheet)});
    click(built.Pos);
    EXPECT_TRUE(g_Selected.prices.members.empty()) << "of records that were replaced";

    sell({&built});
    click(built.Pos, 15);
    EXPECT_EQ(g_Selected.ruianArea, sheet.KU_Kod);
    EXPECT_TRUE(g_Selected.prices.members.empty());
    EXPECT_FALSE(g_Selected.ruianParcel);
    click({1'000'000, 6'000'000});
    EXPECT_EQ(g_Selected.ruianArea, 0u);
}

TEST_F(Selecting, ASaleIsHitByTheOutlineThatTheMapShows)
{
    const LV_Item &sheet = load("house_with_garden.xml");
    const CUZK_RUIAN_Parcela now = record(sheet, sheet.Parcely[0]);
    CUZK_RUIAN_Parcela before = now; // when it was first sold, its outline lay elsewhere
    const auto move = [](geo::Point &point) { point.x += 700; };
    std::ranges::for_each(before.Poly.outer, move);
    for (geo::Point *point : {&before.Pos, &before.box.min, &before.box.max})
        move(*point);
    sell({&before, &now});
    state.show_subject = false;
    state.show_prices = true;

    constexpr int withBoth = 16, withOne = 18;
    click(now.Pos, withBoth);
    EXPECT_TRUE(g_Selected.prices.members.empty());
    click(before.Pos, withBoth);
    EXPECT_EQ(g_Selected.prices.count, 2u);
    click(now.Pos, withOne);
    EXPECT_EQ(g_Selected.prices.count, 1u);
}

TEST_F(Selecting, AClickLoadsItsAreaUnlessThatIsSwitchedOff)
{
    const geo::Point corner = g_RuianManager.areas().find(SampleTerritories::withoutSheet)->box.min;
    const geo::Point place{corner.x + 5, corner.y + 5};
    state.load_ruian = false;
    click(place);
    EXPECT_EQ(g_Selected.ruianArea, SampleTerritories::withoutSheet);
    EXPECT_FALSE(g_Selected.ruianParcel);
    state.load_ruian = true;
    click(place);
    ASSERT_TRUE(g_Selected.ruianParcel);

    g_RuianManager.ReleaseForUser(ForMap);
    EXPECT_TRUE(g_RuianManager.registered().empty());
    EXPECT_TRUE(within(place, state.highlight_object.value().Poly)) << "the highlight outlives its area";
}

TEST(Search, FindsEachOnceAndInOrder)
{
    CUZK_RUIAN_Manager_KU area;
    for (const auto &[kind, stem, part] : {std::array{2u, 12u, 3u}, {2u, 120u, 0u}, {2u, 12u, 1u}, {1u, 12u, 0u}, {}})
        area.parcely.push_back({.DRUHC = kind, .CIS = stem, .PODC = part});
    const std::pair<const char *, const char *> searches[] = {
        {"12", "St. 12|12/1|12/3"},
        {"12/3", "12/3"},
        {" 12 / 3\t", "12/3"},
        {"st. 12", "St. 12"},
        {"p.č. St.12", "St. 12"},
        {"12/3\t991\torná půda", "12/3"},
        {"část 12/1,", "12/1"},
        {"0", ""},
        {"", ""},
        {"12/", ""},
        {"12,3", ""},
        {"12/4", ""},
    };
    for (const auto &[typed, expected] : searches) {
        QStringList numbers;
        for (const CUZK_RUIAN_Parcela *parcel :
             parcelsNumbered(area, parcelNumberFromText(typed).value_or(ParcelNumber())))
            numbers += parcel->number();
        EXPECT_EQ(numbers.join('|'), expected) << typed;
    }

    area.stavby = {{.CislaDomovni = {7}, .Typ = 2}, {.CislaDomovni = {5, 7, 7}, .Typ = 1}, {.CislaDomovni = {70}}};
    EXPECT_THAT(buildingsNumbered(area, 7), testing::ElementsAre(&area.stavby[1], &area.stavby[0]));
}
