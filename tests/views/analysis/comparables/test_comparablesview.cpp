#include "cadastre/registers/territorytables.h"
#include "foundation/picture.h"
#include "platform/webpage.h"
#include "pricedata/sales.h"
#include "support/analyses_fixture.h"
#include "support/own_settings.h"
#include "support/test_desktop.h"
#include "support/test_files.h"
#include "support/tile_server.h"
#include "toolkit/forms/longtextedit.h"
#include "toolkit/forms/picturebox.h"
#include "toolkit/frame/commandids.h"
#include "views/analysis/comparablesview.h"
#include "views/datacard/editor_fixture.h"

#include <QClipboard>
#include <QLabel>
#include <QTabBar>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr quint32 flats = category::Residential, arable = 2;
enum Control {
    List = 1261,
    Tabs = 1072,
    Warning = 1297,
    AddByHand = 1213,
    Name = 1058,
    Area = 1243,
    Price = 1057,
    UnitPrice = 1059,
    EnterUnitPrice = 1269,
    Estimated = 1244,
    K2Reason = 1211,
    K2 = 1205,
    Adjusted = 1060,
    Category = 1461
};
enum Column { Number, AreaColumn = 4, UnitPrices = 5, RowMenu = 7 };

class ComparablesView : public Analysed<EditorFixture> {
protected:
    ComparablesView() { addComparablesViews(shell); }

    QWidget &open(AnalyzaList &list = g_Analyzy.PI)
    {
        QWidget *view = documents.open(View_AnalyzaNem::kindOf(list));
        settle();
        return *view;
    }
    static QStringList tabs(QWidget &view)
    {
        const auto *bar = control<QTabBar>(view, Tabs);
        QStringList texts;
        for (int index = 0; index < bar->count(); ++index)
            texts += (index == bar->currentIndex() ? ">" : "") + bar->tabText(index);
        return texts;
    }
    static void select(QWidget &view, int row)
    {
        Grid &list = grid(view, List);
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.cellRect(row, Number).center());
        settle();
    }
    static void chooseInRowMenu(QWidget &view, int row, const QString &text)
    {
        clickCell(grid(view, List), row, RowMenu);
        inNextMenu(text);
        settle();
    }
    static QString fileOf(const AnalyzaList &list, const char *prefix, const QUuid &id)
    {
        return QString::fromUtf8(bytesOf(list.folder + '/' + prefix + id.toString(QUuid::WithoutBraces) + ".xml"));
    }

    OwnSettings settings;
};

TEST_F(ComparablesView, AnAdvertAndASaleAreAdjustedAndPriceALockedCard)
{
    giveFlatArea(50);
    QWidget &offers = open();
    EXPECT_THAT(tabs(offers), ElementsAre(">bytové (0)"));
    EXPECT_FALSE(isShown(offers, Name));
    PorovnavaciDB advert{.typ = ListingType::Sale, .kategorie_druh = flats, .vymera = 60, .cena = 4'800'000};
    g_Analyzy.AddFromWeb(advert, false, methods());
    KN_CenovyUdaj sold = sale({builtParcel(BuildingUse::FamilyHouse, 100)}, 6'000'000);
    sold.Rizeni_id = 1;
    g_Analyzy.PP.AddCenovyUdaj(sold);
    postAnalysesChanged();
    settle();
    EXPECT_THAT(tabs(offers), ElementsAre(">bytové (1)"));
    EXPECT_EQ(flatCard().Vymery.PorovnavaciHodnota, 50 * 70'000);

    select(offers, 0);
    EXPECT_FALSE(control<QWidget>(offers, K2)->isEnabled());
    type(offers, K2Reason, "blíže centru");
    type(offers, K2, "0,9");
    settle();
    EXPECT_EQ(shown(offers, Adjusted), "72 000.00");
    EXPECT_EQ(cellText(grid(offers, List), 0, UnitPrices), "80 000\r\n\r\nKC:  \t0.90\r\n Upr: \t72 000");

    QWidget &sales = open(g_Analyzy.PP);
    EXPECT_TRUE(fileOf(g_Analyzy.PI, "UP_", advert.ID).contains("blíže centru"));
    select(sales, 0);
    EXPECT_EQ(cellText(grid(sales, List), 0, Number), "2");
    type(sales, Area, "120");
    ASSERT_TRUE(takeOverInput());
    EXPECT_EQ(shown(openTab(flat, TabId::Areas), 1224), "3 050 000"); // 50 m² at the mean of 72,000 and 50,000
}

TEST_F(ComparablesView, OnlyWebPagesOpenFromTheirAddress)
{
    TestDesktop desktop;
    const QString page = "HTTPS://reality.example.org/1";
    for (const QString &address :
         {QString("file:///etc/passwd"), QString("/etc/passwd"), QString("smb://server/a.desktop"), page}) {
        PorovnavaciDB advert{.typ = ListingType::Sale, .kategorie_druh = flats, .vymera = 60, .cena = 1};
        advert.url = address;
        g_Analyzy.AddFromWeb(advert, false, methods());
    }
    QWidget &view = open();
    for (int row = 0; row < 4; ++row) {
        select(view, row);
        const QString address = shown(view, "Odkaz");
        EXPECT_EQ(control<QAbstractButton>(view, "Otevřít inzerát")->isEnabled(), address == page)
            << address.toStdString();
        EXPECT_EQ(platform::openWebPage(address), address == page);
    }
    EXPECT_THAT(desktop.opened, ElementsAre("https://reality.example.org/1"));
}

TEST_F(ComparablesView, AnAreaFromAShareIsToldUntilOneIsTyped)
{
    KN_CenovyUdaj sold = sale({unit(UnitUse::Flat), parcel(14, 300)});
    sold.Rizeni_id = 1;
    g_Analyzy.PP.AddCenovyUdaj(sold);
    QWidget &view = open(g_Analyzy.PP);
    const auto area = [&] { return cellText(grid(view, List), 0, AreaColumn); };
    EXPECT_EQ(area(), "73 m2\r\nodhad z podílu\r\nPoz: 300 m2");
    select(view, 0);
    EXPECT_TRUE(isShown(view, Estimated));
    type(view, Area, "72,5");
    ASSERT_TRUE(takeOverInput());
    EXPECT_EQ(area(), "73 m2\r\n\r\nPoz: 300 m2");
    EXPECT_FALSE(isShown(view, Estimated));
}

TEST_F(ComparablesView, OneAddedByHandMovesToItsCategory)
{
    QWidget &view = open();
    EXPECT_THAT(tabs(view), IsEmpty());
    press(view, AddByHand);
    EXPECT_THAT(tabs(view), ElementsAre(">*nezadáno* (1)"));
    EXPECT_TRUE(isShown(view, Warning));
    type(view, Name, "Byt 2+kk");
    type(view, Area, "50");
    EXPECT_TRUE(control<QLineEdit>(view, UnitPrice)->isReadOnly());
    press(view, EnterUnitPrice);
    EXPECT_TRUE(control<QLineEdit>(view, Price)->isReadOnly());
    type(view, UnitPrice, "60000");
    EXPECT_EQ(shown(view, Price), "3 000 000");
    ASSERT_TRUE(takeOverInput());
    giveFlatArea(10);
    settle();

    inNextMenu("bytové");
    press(view, Category);
    settle();
    EXPECT_THAT(tabs(view), ElementsAre(">bytové (1)"));
    EXPECT_FALSE(isShown(view, Warning));
    EXPECT_TRUE(isShown(view, Name));
    EXPECT_EQ(flatCard().Vymery.PorovnavaciHodnota, 600'000);
    EXPECT_TRUE(fileOf(g_Analyzy.PI, "DB_", g_Analyzy.PI.items.at(0).id()).contains("Byt 2+kk"));

    press(view, AddByHand);
    EXPECT_THAT(tabs(view), ElementsAre(">bytové (2)"));
    EXPECT_EQ(shown(view, Name), "");
}

TEST_F(ComparablesView, TheRowMenuSwitchesAndDeletes)
{
    giveFlatArea(1);
    for (int count = 0; count < 2; ++count)
        addComparable(g_Analyzy.PI, flats, 100);
    g_Analyzy.PI.items[1].db.cena_m2 = 300;
    const QUuid first = g_Analyzy.PI.items[0].id();
    QWidget &view = open();
    const auto numbers = [&] {
        return cellText(grid(view, List), 0, Number) + ',' + cellText(grid(view, List), 1, Number);
    };

    chooseInRowMenu(view, 0, "Vypnout");
    EXPECT_EQ(numbers(), ",1");
    EXPECT_EQ(flatCard().Vymery.PorovnavaciHodnota, 300);
    EXPECT_TRUE(fileOf(g_Analyzy.PI, "UP_", first).contains("<disabled>1"));
    chooseInRowMenu(view, 0, "Zapnout");
    EXPECT_EQ(numbers(), "1,2");

    chooseInRowMenu(view, 1, "Vymazat");
    EXPECT_THAT(user.heard, ElementsAre("Vymazat označený řádek tabulky ?"));
    EXPECT_EQ(g_Analyzy.PI.items.size(), 2u);
    select(view, 1);
    user.willAnswer({user::Answer::Yes});
    chooseInRowMenu(view, 1, "Vymazat");
    EXPECT_THAT(tabs(view), ElementsAre(">bytové (1)"));
    EXPECT_EQ(flatCard().Vymery.PorovnavaciHodnota, 100);
    EXPECT_FALSE(isShown(view, Name));
}

TEST_F(ComparablesView, TypingStaysWithItsComparableWhileOthersCome)
{
    const QUuid id = addComparable(g_Analyzy.PI, flats, 100);
    QWidget &view = open();
    select(view, 0);
    type(view, Area, "7");
    for (int count = 0; count < 20; ++count)
        addComparable(g_Analyzy.PI, flats, 100);
    postAnalysesChanged();
    settle();
    QTest::keyClicks(control<QLineEdit>(view, Area), "5");
    EXPECT_EQ(g_Analyzy.PI.find(id)->db.vymera, 75);
    const Grid &list = grid(view, List);
    EXPECT_EQ(cellText(list, list.selectedRows().at(0), Number), QString::number(g_Analyzy.PI.find(id)->number));
    ASSERT_TRUE(documents.close(&view));
    EXPECT_TRUE(fileOf(g_Analyzy.PI, "DB_", id).contains("<vymera>75<"));
}

TEST_F(ComparablesView, LandOpensOnTheLastCategoryThatHasComparables)
{
    addComparable(g_Analyzy.PI_P, category::ResidentialPlot, 1);
    addComparable(g_Analyzy.PI_P, arable, 1);
    QWidget &view = open(g_Analyzy.PI_P);
    EXPECT_THAT(tabs(view), ElementsAre(GetKategorieText(200) + " (1)", ">orná půda (1)", "zahrada (0)"));
    EXPECT_FALSE(control<QWidget>(view, 2618));
    select(view, 0);
    control<QTabBar>(view, Tabs)->setCurrentIndex(2);
    EXPECT_EQ(grid(view, List).rowCount(), 0);
    EXPECT_FALSE(isShown(view, Name));

    addComparable(g_Analyzy.VI_P, arable, 0.456);
    EXPECT_TRUE(cellText(grid(open(g_Analyzy.VI_P), List), 0, UnitPrices).endsWith("Upr: \t0.456"));
}

TEST_F(ComparablesView, ACommandNeedsTheMethodOfItsList)
{
    shell.SetMode(FrameMode::Valuation);
    methods().Vynosova = 0;
    for (const auto &[command, enabled] : {std::pair(ID_NAJEM_REALITY, false), std::pair(ID_NAJEM_REALITY_P, true)}) {
        CommandState state;
        commands.find(command)->update(state);
        EXPECT_EQ(state.enabled, enabled);
    }
    commands.run(ID_SROVN_PRODEJE_P);
    EXPECT_EQ(documents.find(View_AnalyzaNem::kindOf(g_Analyzy.PP_P))->windowTitle(), "Trh-prodeje - PARCELY");
}

TEST_F(ComparablesView, TheMunicipalityChangesOnlyWithAChoice)
{
    const QUuid id = addComparable(g_Analyzy.PI, flats, 100);
    QWidget &view = open();
    select(view, 0);
    for (const int button : {2, 1266}) {
        EXPECT_EQ(g_Analyzy.PI.find(id)->db.CastObce, 0u);
        inNextDialog([button](QWidget &dialog) {
            EXPECT_FALSE(control(dialog, 1090)->isEnabled());
            type(dialog, 1102, QString::number(CASTOBCE_Table.codeOf("Prachatice II")));
            press(dialog, button);
        });
        press(view, 1042);
    }
    EXPECT_EQ(control<LongTextEdit>(view, 1007)->text(), "Jihočeský kraj,  Prachatice,  Prachatice, Prachatice II");
    EXPECT_TRUE(g_Analyzy.PI.find(id)->db.changed);
}

TEST_F(ComparablesView, OnlyWebAddressesCanBeOpened)
{
    const QUuid id = addComparable(g_Analyzy.PI, flats, 100);
    QWidget &view = open();
    select(view, 0);
    for (const QString address : {"https://portal.example/1", "file:///bin/sh", "/bin/sh", "httpx://a"}) {
        g_Analyzy.PI.find(id)->db.url = address;
        documents.refresh(&view);
        EXPECT_EQ(control<QWidget>(view, 1031)->isEnabled(), address.startsWith("https"));
    }
}

TEST_F(ComparablesView, PhotographsAreStoredSmallAndTurned)
{
    const QString path = g_Analyzy.PI.GetPhotoPath(addComparable(g_Analyzy.PI, flats, 100), 2);
    QWidget &view = open();
    select(view, 0);
    QApplication::clipboard()->setImage(QImage(photoFile(place.filePath("foto.jpg"), {800, 400})));
    user.willAnswer({user::Answer::Yes, user::Answer::Yes});
    press(view, 8533);
    press(view, 8203);
    const QImage turned = loadPicture(path);
    ASSERT_EQ(turned.size(), QSize(180, 360));
    EXPECT_LT(turned.pixelColor(170, 10).red(), 50); // the blue quarter is at the upper right
    press(view, 8403);
    EXPECT_FALSE(FileExists(path));
}

TEST_F(ComparablesView, MapsAreDrawnForThoseWithAPlaceUntilSwitchedOff)
{
    enum {
        SetStreetMap = 1283,
        StreetStatus = 1306,
        StreetBusy = 1389,
        PhotoBusy = 1390,
        StreetMap = 25124,
        Orthophoto = 25125
    };
    const TileServer server;
    folders().mapCache = place.path();
    const QUuid id = addComparable(g_Analyzy.PI, flats, 100);
    QWidget &view = open();
    select(view, 0);
    EXPECT_FALSE(isShown(view, SetStreetMap));

    g_Analyzy.PI.find(id)->db.POS_lat = 49.01;
    g_Analyzy.PI.find(id)->db.POS_lon = 14;
    documents.refresh(&view);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !isShown(view, StreetBusy) && !isShown(view, PhotoBusy); }, 120'000));
    for (const int map : {StreetMap, Orthophoto})
        EXPECT_FALSE(control<PictureBox>(view, map)->isEmpty());
    EXPECT_EQ(control<QLabel>(view, StreetStatus)->text(), "okolí +20 m");
    EXPECT_EQ(fileNames(g_Posudek.folders.work, "OSM_*.png").size(), 1);

    inNextMenu("vypnout mapu");
    press(view, SetStreetMap);
    EXPECT_EQ(control<QLabel>(view, StreetStatus)->text(), "vypnutá mapa");
    EXPECT_THAT(fileNames(g_Posudek.folders.work, "OSM_*"), IsEmpty());
    EXPECT_EQ(g_Analyzy.PI.find(id)->db.osm_okoli, 0u);
    EXPECT_TRUE(isShown(view, Orthophoto));
}

} // namespace
