// The map's window in a frame, worked with mouse and ribbon.
#include "chapters/access.h"
#include "foundation/net/services.h"
#include "map/layers/fixture.h"
#include "support/commands.h"
#include "support/controls.h"
#include "support/own_settings.h"
#include "support/test_frame.h"
#include "support/tile_server.h"
#include "toolkit/grid/grid.h"
#include "valuation/access.h"
#include "valuation/methodology.h"
#include "views/map/install.h"
#include "views/map/mapview.h"

#include <QCheckBox>
#include <QDialog>

using user::Answer;

namespace {

struct MapWindow : MapFixture, TestFrame {
    MapWindow()
    {
        folders().mapCache = place.filePath("maps");
        QDir().mkpath(folders().mapCache);
        installMap(shell);
        frame.resize(1100, 700);
        frame.show();
    }
    ~MapWindow() override { documents.closeAll(); }

    ViewMap2 *find() const { return qobject_cast<ViewMap2 *>(documents.find(ViewMap2::kind)); }
    ViewMap2 &open()
    {
        notices::send(Notice::ShowOnMap, {.property = sheet.key(&sheet.Parcely[0]), .flags = CreateMap | ActivateMap});
        EXPECT_TRUE(eventually([this] { return !state.center_box; }));
        return *find();
    }
    template <class Condition> static bool eventually(Condition condition)
    {
        return QTest::qWaitFor(condition, 120'000);
    }
    bool isComplete() const
    {
        const ComposedMap &shown = find()->liveMap().shown();
        return shown.complete() && shown.window == find()->viewport().window();
    }
    QPoint placeOf(const geo::Point &point) const { return find()->viewport().placeOf(point).toPoint(); }
    void drag(const QPoint &from, const QPoint &way) const
    {
        QTest::mousePress(find(), Qt::LeftButton, {}, from);
        QMouseEvent move(QEvent::MouseMove, from + way, from + way, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(find(), &move);
        QTest::mouseRelease(find(), Qt::LeftButton, {}, from + way);
    }
    void click(const QPoint &at) const { QTest::mouseClick(find(), Qt::LeftButton, {}, at); }
    void turnWheel(int delta) const
    {
        QWheelEvent turn({50, 50}, {}, {}, {0, delta}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(find(), &turn);
    }
    void chooseFromMenu(const geo::Point &point, const QString &entry)
    {
        inNextMenu(entry);
        user.willAnswer({Answer::Yes});
        QContextMenuEvent request(QContextMenuEvent::Mouse, placeOf(point), placeOf(point));
        QApplication::sendEvent(find(), &request);
    }

    OwnSettings settings;
    TileServer server;
    LV_Item &sheet = load("house_with_garden.xml");
};

} // namespace

TEST_F(MapWindow, OpensOnlyWhenAskedAndMovesOnlyWhenItMust)
{
    notices::send(Notice::ShowOnMap, {.property = sheet.key(&sheet.Parcely[1]), .flags = RefreshMap});
    EXPECT_FALSE(find());
    documents.add({.name = "other", .create = [](const QString &) { return new QWidget; }});
    const QWidget *workedIn = documents.open("other");
    notices::send(Notice::ShowOnMap, {.property = sheet.key(), .flags = CreateMap | RefreshMap});
    EXPECT_TRUE(find());
    EXPECT_EQ(documents.active(), workedIn);
    const Viewport &view = open().viewport();
    EXPECT_EQ(commandIn(frame, ID_MAPA_ZOOM).text(), "1:1066 (Z19)");
    EXPECT_LE((placeOf(record(sheet, sheet.Parcely[0]).Pos) - find()->rect().center()).manhattanLength(), 4);

    const QRect before = view.pixels();
    notices::send(Notice::ShowOnMap, {.property = sheet.key(&sheet.Parcely[1]), .flags = RefreshMap});
    find()->repaint();
    EXPECT_EQ(view.pixels(), before);

    g_Posudek.metodika->Solar.ENABLE = true;
    notices::send(Notice::ShowOnMap, {.property = sheet.key(&sheet.Parcely[1]), .flags = RefreshMap});
    find()->repaint();
    EXPECT_EQ(view.zoom(), 20);
    EXPECT_TRUE(commandIn(frame, ID_MAPA_BG3).isChecked());

    documents.closeAll();
    g_Posudek.Close();
    EXPECT_EQ(state.highlight, Highlight::None);
}

TEST_F(MapWindow, WorksOnWhileTheServerIsSilent)
{
    server.behave(TileServer::Slow);
    const Viewport &view = open().viewport();
    const CUZK_RUIAN_Parcela &garden = record(sheet, sheet.Parcely[1]);
    const auto outlineIsSeen = [&] {
        return find()->grab().toImage().pixel(placeOf({garden.Pos.x, garden.box.max.y})) == 0xFFFF0000;
    };
    EXPECT_TRUE(eventually(outlineIsSeen));

    const QPoint corner = view.pixels().topLeft();
    drag(placeOf(garden.Pos), {5, 0});
    EXPECT_EQ(view.pixels().topLeft(), corner - QPoint(5, 0));
    EXPECT_FALSE(g_Selected.property.isSet());
    EXPECT_TRUE(outlineIsSeen());
    drag(placeOf(garden.Pos), {4, -4});
    EXPECT_EQ(g_Selected.property, sheet.key(&sheet.Parcely[1]));

    for (const auto &[delta, zoom] : {std::pair(-60, 19), {-60, 18}, {-240, 16}, {130, 17}}) {
        turnWheel(delta);
        EXPECT_EQ(view.zoom(), zoom);
    }
    EXPECT_FALSE(isComplete());
    server.behave(TileServer::Good);
    EXPECT_TRUE(eventually([this] { return isComplete(); }));
}

TEST_F(MapWindow, TheClosestZoomsAreExplainedOnce)
{
    const Viewport &view = open().viewport();
    inNextDialog([](QWidget &box) {
        box.findChild<QCheckBox *>()->click();
        box.close();
    });
    for (int i = 0; i < 3; ++i)
        commandIn(frame, ID_MAPA_ZOOM_IN).trigger();
    EXPECT_EQ(view.zoom(), 21);
    EXPECT_EQ(QSettings().value("Map_20_Info"), 1);
}

TEST_F(MapWindow, AToolHoldsTheMapStill)
{
    const QRect before = open().viewport().pixels();
    commandIn(frame, ID_MAPA_MER2).trigger();
    EXPECT_TRUE(commandIn(frame, ID_MAPA_MER2).isChecked());
    drag({100, 100}, {200, 0});
    turnWheel(-120);
    EXPECT_EQ(find()->viewport().pixels(), before);
    EXPECT_EQ(find()->tool().label(), " 39 m ");
    commandIn(frame, ID_MAPA_MER2).trigger();
    EXPECT_FALSE(find()->tool().isActive());
}

TEST_F(MapWindow, RoutesAreMadeEditedAndCutOutOnTheMap)
{
    open();
    const geo::Point road{record(sheet, sheet.Parcely[0]).Pos.x, street(sheet).Pos.y};
    int told = 0;
    notices::receive(Notice::AccessRoutesChanged, &frame, [&told] { ++told; });
    addRoute(*g_Posudek.pristupy, *g_Posudek.sheets, sheet.KU_Kod, "zadní");
    const std::vector<Pristup> &routes = g_Posudek.pristupy->list;
    click(placeOf(road));
    chooseFromMenu(road, "Založit nový přístup");
    ASSERT_EQ(routes.size(), 2u);
    EXPECT_EQ(routes[1].Parcely.at(0).KU, sheet.KU_Kod);
    EXPECT_EQ(user.heard.back(),
              "Založit nový přístup a přidat do něj parcelu ?\r\n\r\n9007  ostatní plocha  ostatní komunikace");
    chooseFromMenu(road, "Přidat do přístupu:   (1) zadní");
    g_Posudek.pristupy->changed = false;
    chooseFromMenu(road, "Vyřadit z přístupu:   (2) nový");
    EXPECT_TRUE(hasParcel(routes[0], street(sheet).Id));
    EXPECT_TRUE(routes[1].Parcely.empty());
    EXPECT_TRUE(g_Posudek.pristupy->changed);
    EXPECT_GT(told, 0);

    EXPECT_FALSE(commandIn(frame, ID_MAPA_PRISTUP).isEnabled());
    commandIn(frame, ID_MAPA_D5).trigger();
    QMenu &menu = *commandIn(frame, ID_MAPA_PRISTUP).menu();
    emit menu.aboutToShow();
    user.willAnswer({Answer::Yes});
    menu.actions().at(1)->trigger();
    g_Posudek.pristupy->list.erase(routes.begin()); // in its own window, meanwhile
    for (const QPoint corner : {QPoint(300, 100), {300, 100}, {100, 200}})
        click(corner);
    const Viewport &view = find()->viewport();
    EXPECT_EQ(routes[0].mapBox(), (geo::Box{view.pointAt({100, 200}), view.pointAt({300, 100})}));
    EXPECT_FALSE(find()->tool().isActive());

    emit menu.aboutToShow();
    user.willAnswer({Answer::Yes});
    menu.actions().at(0)->trigger();
    ASSERT_TRUE(find()->tool().isActive());
    g_Posudek.pristupy->list.clear();
    notices::send(Notice::MapChanged);
    EXPECT_TRUE(eventually([this] { return !find()->tool().isActive(); }));
}

TEST_F(MapWindow, TheSearchGoesToWhatWasChosenInTheChosenArea)
{
    g_RuianManager.provideKU(SampleTerritories::withoutSheet, ForMap);
    open();
    inNextDialog([](QWidget &dialog) {
        Grid &found = *dialog.findChild<Grid *>();
        type(dialog, "Číslo parcely", "7002/2");
        EXPECT_EQ(found.rowCount(), 1);
        type(dialog, "Číslo parcely", "7002");
        EXPECT_EQ(found.rowCount(), 4);
        found.select(0);
        choose(dialog, "Katastrální území", "600016");
        control(dialog, "Mapa")->click();
        EXPECT_TRUE(dialog.isVisible()) << "nothing is chosen in this area yet";
        found.select(2);
        control(dialog, "Mapa")->click();
    });
    commandIn(frame, ID_MAPA_SEARCH1).trigger();
    find()->repaint();
    const CUZK_RUIAN_Parcela parcel = g_Selected.ruianParcel.value();
    EXPECT_EQ(parcel.number(), "7002/3");
    EXPECT_EQ(parcel.KU, SampleTerritories::withoutSheet);
    EXPECT_TRUE(find()->viewport().showsWell(parcel.box));

    inNextDialog([](QWidget &dialog) {
        type(dialog, "Č.p. nebo č.e", "212");
        control(dialog, "Mapa")->click();
    });
    commandIn(frame, ID_MAPA_SEARCH2).trigger();
    EXPECT_EQ(state.highlight_object.value().Id, sheet.Parcely[0].IdKN);
}

TEST_F(MapWindow, CadastralMapsAreFetchedAnewAtAllZooms)
{
    const TileWindow window = open().viewport().window();
    ASSERT_TRUE(eventually([this] { return isComplete(); }));
    const TileCache cache;
    const Tile closer{21, window.TileX * 4 + 3, window.TileY * 4}, farther{17, window.TileX / 4, window.TileY / 4},
        elsewhere{17, farther.x - 1, farther.y};
    for (const Tile &tile : {closer, farther, elsewhere})
        ASSERT_TRUE(cache.store(MapLayer::Easements, tile, "old"));
    const qsizetype requests = server.paths().size(), tiles = std::ssize(window.tiles());

    user.willAnswer({Answer::Yes});
    commandIn(frame, ID_MAPA_UPDKN).trigger();
    EXPECT_FALSE(cache.has(MapLayer::Easements, closer) || cache.has(MapLayer::Easements, farther));
    EXPECT_TRUE(cache.has(MapLayer::Easements, elsewhere));
    EXPECT_TRUE(cache.has(MapLayer::OpenStreetMap, window.tiles().front()));
    EXPECT_TRUE(eventually([&] { return server.paths().size() >= requests + tiles; }));

    turnWheel(-360);
    commandIn(frame, ID_MAPA_UPDKN).trigger();
    EXPECT_EQ(user.heard.back(), "Území pro aktualizaci je nutné zobrazit na Zoom 17 - 21");
}

TEST_F(MapWindow, TilesThatWereDeletedElsewhereAreFetchedAgain)
{
    const TileWindow window = open().viewport().window();
    ASSERT_TRUE(eventually([this] { return isComplete(); }));
    const qsizetype requests = server.paths().size(), tiles = std::ssize(window.tiles());
    TileCache().DeleteWindowTiles(MapLayer::OpenStreetMap, window);
    notices::send(Notice::MapTilesDeleted);
    EXPECT_TRUE(eventually([&] { return server.paths().size() >= requests + tiles; }));
}

TEST_F(MapWindow, LayersThatCannotBeShownSayWhy)
{
    open();
    server.behave(TileServer::Slow);
    commandIn(frame, ID_MAPA_VD1).trigger();
    EXPECT_TRUE(eventually([this] { return frame.commands().action(ID_MAPA_PROGRESS)->isVisible(); }));
    server.behave(TileServer::Good);
    EXPECT_TRUE(eventually([this] { return !frame.commands().action(ID_MAPA_PROGRESS)->isVisible(); }));

    bool pricesWereOpened = false;
    commands.on(ID_WSDP_CUDAJE, [&] { pricesWereOpened = true; });
    user.willAnswer({Answer::Yes});
    commandIn(frame, ID_MAPA_D4).trigger();
    EXPECT_TRUE(pricesWereOpened);
    EXPECT_FALSE(state.show_prices);

    documents.closeAll();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    services().floodMap = QString();
    folders().mapCache.clear();
    open();
    EXPECT_FALSE(commandIn(frame, ID_MAPA_VD1).isEnabled());
    EXPECT_TRUE(commandIn(frame, ID_MAPA_VD1).toolTip().contains("není nastaven"));
    EXPECT_TRUE(eventually([this] { return !find()->warning().isEmpty(); }));
}

TEST_F(MapWindow, TornOffItKeepsItsPlaceAndItsCommands)
{
    const geo::Point middle = open().viewport().pointAt(find()->rect().center());
    FrameWindow &torn = *documents.tearOff(find(), {});
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&torn, 120'000));
    EXPECT_LE((placeOf(middle) - find()->rect().center()).manhattanLength(), 2);
    torn.commands().refresh();
    torn.commands().action(ID_MAPA_V4)->trigger();
    documents.moveAllBack();
    EXPECT_TRUE(commandIn(frame, ID_MAPA_V4).isChecked());
}
