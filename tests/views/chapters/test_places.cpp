// Access routes, locality and noise, with their maps.
#include "cadastre/territory/ruianmanager.h"
#include "chapters/access.h"
#include "inspector/selection.h"
#include "map/layers/mapstate.h"
#include "map/layers/subject.h"
#include "map/pictures/chaptermaps.h"
#include "support/cells.h"
#include "support/ruian_world.h"
#include "support/test_desktop.h"
#include "support/tile_server.h"
#include "support/valuation_fixture.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/head.h"
#include "valuation/locality.h"
#include "valuation/open/registermatch.h"
#include "views/chapters/places/accessgrid.h"
#include "views/chapters/places/accessview.h"
#include "views/chapters/places/localityview.h"
#include "views/chapters/places/noiseview.h"

#include <QCheckBox>
#include <QLabel>

using testing::ElementsAre;
using user::Answer;
using enum PristupParcela::Risk;

namespace {

constexpr quint32 benice = 602582;

// A valued parcel and a valued piece of road in an invented territory. A public road runs along them, and a right of way
// burdens it, a neighbour's field and the valued road.
class Places : public ValuationFixture {
protected:
    static constexpr int rows = 60;
    enum Parcel { House = 0, OwnRoad = 1, Field = 3, Road = rows, OtherRoad = rows + 2, FarRoad = 5 * rows };

    Places()
    {
        folders().mapCache = place.path();
        const RuianWorld world{.parcelRows = rows};
        CUZK_RUIAN_Manager_KU area = world.records(0);
        area.KOD = area.ku.KOD = benice;
        for (const Parcel road : {OwnRoad, Road, OtherRoad, FarRoad}) {
            area.parcely[road].DRUPOZ = 14;
            area.parcely[road].ZPVYPA = 17;
        }
        world.writeArea(place.path(), area);
        g_RuianManager.setup(place.path(), {});
        EXPECT_EQ(g_RuianManager.provideKU(benice, ForValuation), RuianLoaded);

        LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
        sheet.KU_Kod = benice;
        sheet.LV_Cislo = 15;
        for (const Parcel valued : {House, OwnRoad})
            sheet.Parcely.push_back({{.IdKN = idOf(valued)}, {.inSubject = true}});
        KN_JPV &right = sheet.CastB1.emplace_back();
        right.TYP_PRAVNIHO_VZTAHU = 38;
        right.concernsSubject = true;
        right.Povinni.Parcely = {{.IdKN = idOf(Field)}, {.IdKN = idOf(OwnRoad)}, {.IdKN = idOf(OtherRoad)}};
        sheet.subjectBox = GetLVBox(sheet, true);
        FillAdresaFromRUIANParcela(benice, sheet.Parcely[0], g_Posudek.head->adresa);
    }
    ~Places() override
    {
        g_RuianManager.ReleaseAll();
        g_MapState = {};
        g_Selected.Reset();
    }

    static quint64 idOf(Parcel parcel) { return RuianWorld::firstCode * 1'000'000ull + parcel; }
    static int pixelsOf(const QImage &picture, QRgb colour)
    {
        int count = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                count += picture.pixel(x, y) == colour;
        return count;
    }

    LoadedSheets &sheets = *g_Posudek.sheets;
    Pristupy &routes = *g_Posudek.pristupy;
    TileServer server;
};

} // namespace

TEST(AccessRisk, FollowsOwnerAndEasementButKeepsTheUsersVerdict)
{
    const struct {
        const char *owner, *easement;
        PristupParcela::Risk before;
        bool wasLocked;
        PristupParcela::Risk risk;
        bool locked;
    } cases[] = {
        {"", "chůze", NoRisk, false, Unknown, true},
        {"ČESKÁ REPUBLIKA, Správa silnic", "", IsRisk, false, NoRisk, true},
        {"ústecký kraj", "", Unknown, true, NoRisk, true},
        {"Městys Lhenice", "", Unknown, true, NoRisk, true},
        {"Obecní lesy s.r.o.", "", Unknown, true, IsRisk, false},
        {"Jan Novák", "", NoRisk, true, IsRisk, false},
        {"Jan Novák", "", NoRisk, false, NoRisk, false},
        {"Jan Novák", "chůze", Unknown, true, NoRisk, false},
        {"Obec Lhota", "chůze", IsRisk, false, IsRisk, false},
    };
    for (const auto &given : cases) {
        SCOPED_TRACE(given.owner);
        PristupParcela parcel;
        parcel.vlastnik = given.owner;
        parcel.vecne_bremeno = given.easement;
        parcel.is_riziko = given.before;
        parcel.locked = given.wasLocked;
        EXPECT_EQ(EvaluateRisk(parcel), given.risk != given.before);
        EXPECT_EQ(parcel.is_riziko, given.risk);
        EXPECT_EQ(toggleRisk(parcel), !given.locked);
    }
}

TEST(AccessRisk, OwnersAreOfferedByThePlace)
{
    PristupParcela parcel;
    EXPECT_THAT(likelyOwners(parcel), ElementsAre("Česká republika"));
    parcel.KU = benice;
    EXPECT_THAT(likelyOwners(parcel), ElementsAre("Česká republika", "Hlavní město Praha"));
    parcel.KU = 732630;
    parcel.vlastnik = "Jan Novák";
    EXPECT_THAT(likelyOwners(parcel), ElementsAre("Česká republika", "Jihočeský kraj", "Obec Prachatice", "Jan Novák"));
}

TEST_F(Places, ANewRouteOffersItsParcelsAndIsRatedAsOwnersAreEntered)
{
    const quint64 id = addRoute(routes, sheets, benice).id;
    user.willAnswer({Answer::Yes, Answer::Yes});
    Pristup_View view(id);
    view.resize(900, 700);
    view.show();
    ASSERT_TRUE(QTest::qWaitFor([&] { return user.heard.size() == 2; }));
    EXPECT_EQ(user.heard[1],
              "Nalezeno na LV (Věcná břemena):\r\n1/3  zastavěná plocha a nádvoří  \r\n"
              "16/2  ostatní plocha  ostatní komunikace\r\n\r\nNalezené sousedící komunikace:\r\n"
              "16  ostatní plocha  ostatní komunikace\r\n16/2  ostatní plocha  ostatní komunikace\r\n\r\n"
              "Přidat ?");
    const Pristup &route = routes.list[0];
    ASSERT_EQ(route.Parcely.size(), 3u);
    EXPECT_EQ(route.Parcely[1].vecne_bremeno, "Věcné břemeno chůze");
    EXPECT_EQ(route.Parcely[2].Id, idOf(Road));

    auto &grid = *control<PristupNem_GridCtrl>(view, "Přístupové parcely");
    ASSERT_TRUE(openCell(grid, 2, "Vlastník"));
    QTest::keyClicks(grid.findChild<QLineEdit *>(), "Jan Novak");
    QTest::keyClick(grid.findChild<QLineEdit *>(), Qt::Key_Return);
    EXPECT_TRUE(route.is_riziko);
    control<QCheckBox>(view, "Podmínka platnosti ceny")->click();
    EXPECT_TRUE(isShown(view, "Text podmínky"));

    clickCell(grid, 2, "Riziko");
    EXPECT_FALSE(route.is_riziko);
    EXPECT_FALSE(route.is_podminka);
    EXPECT_FALSE(isShown(view, "Vyhodnocení rizika"));
    clickCell(grid, 2, "Riziko");
    EXPECT_TRUE(route.is_podminka) << "returns with the risk";
    EXPECT_TRUE(g_MapState.isHighlightedObject(route.Parcely[2]));

    user.willAnswer({Answer::Yes});
    clickBin(grid, 2);
    EXPECT_EQ(route.Parcely.size(), 2u);
    EXPECT_FALSE(g_MapState.highlight_object);
    EXPECT_FALSE(g_Selected.ruianParcel);

    view.OnActivateView(false);
    Pristupy stored;
    ASSERT_EQ(LoadFileAsRoot(stored, g_Posudek.folders.root + "/Pristup.xml"), 0);
    EXPECT_EQ(stored.list.at(0).Parcely.size(), 2u);

    user.willAnswer({Answer::Yes});
    control(view, "Vymazat přístup")->click();
    EXPECT_TRUE(routes.list.empty() && routes.changed);
    EXPECT_EQ(grid.rowCount(), 0);
}

TEST_F(Places, TheMapOfARouteShowsItsOwnParcelsHoweverFar)
{
    const auto add = [&](Parcel parcel) {
        addParcel(addRoute(routes, sheets, benice), g_RuianManager.FindKU(benice)->parcely[parcel], benice);
    };
    add(FarRoad);
    add(Road);
    const auto orange = [&](std::size_t route) {
        const PictureFile file{g_Posudek.folders.work + "/Pristup1.png"};
        EXPECT_TRUE(RenderPristupMap(g_Posudek, routes.list[route], 1, file).isWritten());
        return pixelsOf(QImage(file.path), accessColour);
    };
    const int far = orange(0), near = orange(1);
    EXPECT_GT(far, 0);
    EXPECT_GT(near, 0);
    routes.list[0].is_user_box = 1;
    routes.list[0].user_box = routes.list[0].auto_box;
    EXPECT_EQ(orange(0), 0) << "neither that road nor the other route's";
}

TEST_F(Places, TheMapOfARouteShowsSubjectAndParcelsAndLeavesNoOlderPicture)
{
    Pristup &route = addRoute(routes, sheets, benice);
    findAccess(sheets, benice).addTo(route);
    route.is_user_box = 1;
    const PictureFile file{g_Posudek.folders.work + "/Pristup1.png"};
    ASSERT_TRUE(RenderPristupMap(g_Posudek, route, 1, file).isWritten());
    const QImage picture(file.path);
    EXPECT_NEAR(double(picture.width()) / picture.height(), 17.5 / 13, 0.01);
    EXPECT_GT(pixelsOf(picture, 0xFFFF0000), 1000);
    route.Parcely.clear();
    ASSERT_TRUE(RenderPristupMap(g_Posudek, route, 1, file).isWritten());
    EXPECT_NE(QImage(file.path), picture);

    EXPECT_EQ(RenderPristupMap(g_Posudek, route, Pristup::noMap, file).result, MapPicture::NothingToShow);
    EXPECT_FALSE(QFile::exists(file.path));
    server.behave(TileServer::Failing);
    EXPECT_EQ(RenderMonitorMaps(g_Posudek).result, MapPicture::Failed);
    server.behave(TileServer::Good);
    EXPECT_TRUE(RenderMonitorMaps(g_Posudek).isWritten());
    EXPECT_THAT(QDir(g_Posudek.folders.exports).entryList(QDir::Files),
                ElementsAre("F_602582_15.jpg", "M_602582_15.png"));
}

TEST_F(Places, ThePreviewOfARoutesMapOpensOnceItIsThere)
{
    const TestDesktop desktop;
    Pristup &route = addRoute(routes, sheets, benice);
    findAccess(sheets, benice).addTo(route);
    Pristup_View view(route.id);
    server.behave(TileServer::Slow);
    press(view, "Náhled mapy 1");
    const auto *state = control<QLabel>(view, "Mapa 1: připravuje se");
    ASSERT_TRUE(state && state->isVisibleTo(&view));
    server.behave(TileServer::Good);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !desktop.opened.isEmpty(); }, 60'000));
    EXPECT_THAT(desktop.opened, ElementsAre(g_Posudek.folders.work + "/Pristup1.png"));
    EXPECT_FALSE(QImage(desktop.opened[0]).isNull());

    server.behave(TileServer::Failing);
    route.map2 = 3;
    view.refresh();
    press(view, "Náhled mapy 2");
    state = control<QLabel>(view, "Mapa 2: připravuje se");
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return state->text() == "Mapa 2: Mapové podklady se nepodařilo stáhnout."; }, 60'000));
}

TEST(AccessRoute, IsSafeOnlyOnceAllItsParcelsAre)
{
    const std::pair<std::vector<PristupParcela::Risk>, PristupParcela::Risk> cases[] = {
        {{}, Unknown}, {{NoRisk, Unknown}, Unknown}, {{NoRisk, NoRisk}, NoRisk}, {{Unknown, IsRisk}, IsRisk}};
    for (const auto &[parcels, expected] : cases) {
        Pristup route;
        for (const PristupParcela::Risk risk : parcels)
            route.Parcely.emplace_back().is_riziko = risk;
        EXPECT_EQ(riskOf(route), expected);
    }
}

TEST_F(Places, TheLocalitysMapIsDrawnOnceForEachPlaceAndDistance)
{
    const QString path = g_Posudek.folders.work + "/Mistopis.png";
    const auto showsMap = [](QWidget &view) {
        return QTest::qWaitFor([&] { return !control<PictureBox>(view, "Přehledová mapa okolí")->isEmpty(); }, 60'000);
    };
    const auto mark = [&] { QImage(1, 1, QImage::Format_RGB32).save(path); };
    {
        View_Mistopis view;
        ASSERT_TRUE(showsMap(view));
        EXPECT_FALSE(g_Posudek.mistopis->changed);
    }
    mark();
    View_Mistopis view;
    ASSERT_TRUE(showsMap(view));
    EXPECT_EQ(QImage(path).width(), 1);

    const std::function<void()> changes[] = {
        [] { g_Posudek.head->adresa.POS_X += 500; }, [this] { sheets.items.front()->Parcely.back().inSubject = false; },
        [] { g_RuianManager.ReleaseAll(); }, // which has the outlines
    };
    for (const auto &change : changes) {
        mark();
        change();
        view.refresh();
        EXPECT_TRUE(QTest::qWaitFor([&] { return QImage(path).width() > 1; }, 60'000));
    }

    inNextMenu("vypnout mapu");
    control(view, "Nastavit mapu")->click();
    EXPECT_EQ(g_Posudek.mistopis->Mapa_Okoli, 0u);
    EXPECT_TRUE(g_Posudek.mistopis->changed);
    EXPECT_FALSE(QFile::exists(path) || isShown(view, "Přehledová mapa okolí"));
}

TEST_F(Places, NoiseIsMappedOnlyWhenWantedAndAFailureIsShown)
{
    View_Hluk view;
    QCoreApplication::processEvents();
    EXPECT_FALSE(isShown(view, "Hluk Ldvn [dB]") || isShown(view, "Nastavit mapu"));
    EXPECT_TRUE(server.paths().isEmpty());

    server.behave(TileServer::Nonsense, "Ldvn");
    control<QCheckBox>(view, "Vyhodnotit hlukové zatížení")->click();
    ASSERT_TRUE(QTest::qWaitFor([&] { return isShown(view, "Proč mapa chybí"); }, 60'000));
    EXPECT_FALSE(isShown(view, "Hluková mapa"));

    server.behave(TileServer::Good);
    inNextMenu("+ 200 m");
    control(view, "Nastavit mapu")->click();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !control<PictureBox>(view, "Hluková mapa")->isEmpty(); }, 60'000));
    EXPECT_TRUE(isShown(view, "Legenda hlukové mapy"));
    EXPECT_FALSE(isShown(view, "Proč mapa chybí"));
}
