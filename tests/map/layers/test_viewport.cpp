// The place that the window shows, the switches of its layers, and what its tools measure.
#include "map/layers/mapstate.h"
#include "map/layers/maptool.h"

#include <gmock/gmock.h>

static Viewport viewOf(const geo::Box &box)
{
    Viewport view;
    view.resize({800, 600});
    view.centerOn(box);
    return view;
}

static constexpr geo::Box garden{{1'735'000, 6'342'000}, {1'735'040, 6'342'060}};

TEST(Viewport, GoesAsCloseAsTheWholeBoxIsInSight)
{
    for (const auto &[height, zoom] : {std::pair(60, 19), {179, 19}, {180, 18}, {5000, 14}, {900'000, 10}}) {
        const geo::Box box{garden.min, {garden.max.x, garden.min.y + height}};
        EXPECT_EQ(viewOf(box).zoom(), zoom) << height;
    }
    Viewport view = viewOf(garden);
    EXPECT_EQ(view.scaleCaption(), "1:1066 (Z19)");
    EXPECT_TRUE(view.showsWell(garden));
    view.drag({340, 0});
    EXPECT_FALSE(view.showsWell(garden)) << "its tiles are there, but not all of it is seen";
}

TEST(Viewport, ZoomingKeepsThePointUnderTheCursor)
{
    constexpr QPoint cursor(701, 43);
    Viewport view = viewOf(garden);
    for (const auto &[direction, last] : {std::pair(1, 21), {-1, 10}}) {
        for (geo::Point before = view.pointAt(cursor); view.ZoomAt(direction, cursor); before = view.pointAt(cursor))
            EXPECT_LE((view.placeOf(before) - cursor).manhattanLength(), 1.01);
        EXPECT_EQ(view.zoom(), last);
    }
    view.drag({1'000'000, 1'000'000});
    EXPECT_EQ(view.pixels().topLeft(), QPoint()) << "the world ends";
}

TEST(MapState, SwitchesTakeOthersWithThem)
{
    MapState state;
    state.OnBaseMap(MapLayer::OpenStreetMap);
    EXPECT_EQ(state.base_map, MapLayer::None);
    state.toggle(&MapState::show_subject);
    EXPECT_FALSE(state.show_subject);
    state.toggle(&MapState::show_all_lv);
    state.toggle(&MapState::show_subject);
    EXPECT_TRUE(state.show_subject);
    for (const auto &[one, other] : {std::pair(&MapState::flood, &MapState::noise),
                                     {&MapState::noise, &MapState::flood},
                                     {&MapState::show_prices, &MapState::show_legal},
                                     {&MapState::show_legal, &MapState::show_prices}}) {
        state.switchOn(one);
        state.toggle(other);
        EXPECT_TRUE(state.*other && !(state.*one));
    }
    state.setSelecting(true);
    EXPECT_TRUE(state.show_all_lv && !state.show_prices);
    state.forgetValuation();
    EXPECT_TRUE(!state.show_all_lv && state.not_selecting);
}

// At 49.39° north a metre of the map is 0.6522 m from west to east and 0.6503 m from south to north.
TEST(MapTool, MeasuresOnTheGround)
{
    Viewport view = viewOf(garden);
    for (int i = 0; i < 3; ++i)
        view.ZoomAt(-1, {400, 300}); // 2.3887 of them to a pixel
    MapTool distance(MapTool::Distance);
    distance.press(view, {0, 300});
    EXPECT_EQ(distance.label(), " 0 m ");
    distance.moveTo(view, {700, 300});
    EXPECT_EQ(distance.label(), " 1 090 m ");

    for (const int direction : {1, -1}) {
        MapTool area(MapTool::Area);
        for (const QPoint corner : {QPoint(0, 0), {20 * direction, 0}, {20 * direction, 20}, {0, 20}, {0, 5}})
            area.press(view, QPoint(400, 300) + corner);
        EXPECT_EQ(area.label(), "") << "five pixels away is another corner";
        area.press(view, {404, 296});
        EXPECT_EQ(area.label(), " 968 m2 ");
        area.press(view, {400, 300});
        EXPECT_EQ(area.state(), MapTool::Drawing);
    }
}
