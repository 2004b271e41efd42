// Roofs reviewed in the solar view beside the list of properties and the inspector.
#include "foundation/files.h"
#include "map/layers/fixture.h"
#include "support/cells.h"
#include "support/commands.h"
#include "support/gml_file.h"
#include "support/test_frame.h"
#include "support/tile_server.h"
#include "valuation/methodology.h"
#include "valuation/open/propertysets.h"
#include "views/inspector/install.h"
#include "views/portfolio/installsolarview.h"
#include "views/portfolio/solarbuilding.h"
#include "views/portfolio/solarview.h"
#include "views/valuation/install.h"
#include "views/valuation/propertiespane.h"

#include <QToolBar>

namespace {

// A house with a garden, whose roof has ten panels in a row and an eleventh over the last of them, and a house on
// foreign land with three.
class SolarView : public MapFixture, public TestFrame {
protected:
    SolarView()
    {
        folders().mapCache = place.filePath("maps");
        QDir().mkpath(folders().mapCache);
        installValuation(shell);
        installInspector(shell);
        installSolarView(shell);
        g_Posudek.metodika->Solar.ENABLE = true;
        CreateFolderPath(g_Posudek.folders.solar);
        writeRoof(houseId, record(sheet, sheet.Parcely[0]).Pos, 10, 1);
        writeRoof(rightsHouseId, {1'740'000, 6'345'000}, 3, 0);
        sheet.Parcely[0].hasSolarData = rightSheet.PravaStavby[0].hasSolarData = true;
        frame.resize(1100, 700);
        frame.show();
        shell.SetMode(FrameMode::Valuation);
        notices::send(Notice::SolarSwitchChanged);
    }
    ~SolarView() override { documents.closeAll(); }

    static constexpr double panelWidth = 2, panelHeight = 3, gap = 0.5;

    void writeRoof(quint64 building, const geo::Point &corner, int panels, int doubled)
    {
        Solar_Nem roof;
        roof.IdKn_s = building;
        const double length = panels * (panelWidth + gap);
        roof.Strechy = {{Solar_Strecha::Sloped, 180, 50, rectangle(corner, length, 6)}};
        const auto add = [&](int column, double x) {
            const geo::Point place{corner.x + gap / 2 + column * (panelWidth + gap) + x, corner.y + 1};
            roof.Panely.push_back({rectangle(place, panelWidth, panelHeight)});
        };
        for (int column = 0; column < panels; ++column)
            add(column, 0);
        for (int i = 0; i < doubled; ++i)
            add(panels - 1, -0.1);
        roof.path = solarFilePath(g_Posudek.folders.solar, building);
        roof.changed = true;
        ASSERT_TRUE(SaveSolarNem(roof));
    }
    static Solar_Nem stored(quint64 building)
    {
        Solar_Nem roof;
        EXPECT_EQ(LoadSolarNem(g_Posudek.folders.solar, building, roof), FileOk);
        return roof;
    }
    static int activePanels(const Solar_Nem &roof)
    {
        return int(std::ranges::count(roof.Panely, false, &Solar_Panel::switchedOff));
    }

    // ---- the windows

    View_Solar2 *find() const { return qobject_cast<View_Solar2 *>(documents.find(View_Solar2::kind)); }
    LVView &list() const { return *frame.findChild<LVView *>(); }
    Grid &rows() const { return *list().findChild<Grid *>(); }
    void openWithList()
    {
        for (QAction *button : list().findChild<QToolBar *>()->actions())
            if (button->text() == "solár" && !button->isChecked())
                button->trigger();
    }
    // A notice often leads to the next one.
    static void settle()
    {
        for (int round = 0; round < 5; ++round)
            QCoreApplication::processEvents();
    }
    // Selects it as a click on its row does.
    View_Solar2 &open(const PropertyKey &property)
    {
        openWithList();
        notices::send(Notice::SelectedInList, {.property = property});
        settle();
        EXPECT_TRUE(find());
        find()->repaint();
        return *find();
    }

    // ---- on the roof

    // The middle of a panel as it is drawn.
    QPoint placeOf(int panel, double east = 0) const
    {
        const geo::Point corner = g_SolarNem.Panely[std::size_t(panel)].Poly.outer[0];
        return find()->viewport().placeOf({corner.x + panelWidth / 2 + east, corner.y + panelHeight / 2}).toPoint();
    }
    void click(const QPoint &at) const
    {
        QTest::mouseClick(find(), Qt::LeftButton, {}, at);
        settle();
    }
    void drag(const QPoint &from, const QPoint &to) const
    {
        QTest::mousePress(find(), Qt::LeftButton, {}, from);
        QMouseEvent move(QEvent::MouseMove, to, to, Qt::NoButton, Qt::LeftButton, {});
        QApplication::sendEvent(find(), &move);
        QTest::mouseRelease(find(), Qt::LeftButton, {}, to);
        settle();
    }

    TileServer server;
    LV_Item &rightSheet = load("building_right.xml");
    LV_Item &sheet = load("house_with_garden.xml");
    const PropertyKey house = sheet.key(&sheet.Parcely[0]), garden = sheet.key(&sheet.Parcely[1]),
                      right = rightSheet.key(&rightSheet.PravaStavby[0]);
    const quint64 houseId = sheet.Parcely[0].SOUCASTI_STAVBA.IdKN,
                  rightsHouseId = rightSheet.PravaStavby[0].SOUCASTI_STAVBA.IdKN;
};

} // namespace

TEST_F(SolarView, FollowsTheListAndGivesTheInspectorItsFigures)
{
    openWithList();
    list().SelectRow(house);
    const int row = rows().currentRow();
    rows().select(row - 1); // the sheet as a whole
    rows().setFocus();
    QTest::keyClick(&rows(), Qt::Key_Down);
    settle();
    ASSERT_TRUE(find());
    EXPECT_EQ(g_SolarNem.IdKn_s, houseId);
    EXPECT_EQ(g_Selected.solar.value().panels, 11u);
    EXPECT_GT(g_Selected.solar->panelSubsidy, 0); // it is a family house
    EXPECT_EQ(documents.active(), find());

    // Quick hands are further on before the window has opened.
    for (const Qt::Key key : {Qt::Key_Up, Qt::Key_Down, Qt::Key_Down})
        QTest::keyClick(&rows(), key);
    settle();
    EXPECT_EQ(g_Selected.property, garden);
    EXPECT_FALSE(g_Selected.solar);
    EXPECT_FALSE(commandIn(frame, ID_SOLAR_CHECK).isEnabled());

    open(right);
    EXPECT_EQ(g_SolarNem.IdKn_s, rightsHouseId);
    EXPECT_EQ(g_Selected.solar.value().panels, 3u);

    // Whoever comes back to the building finds its figures again, whatever opens with the list.
    list().reset();
    for (const PropertyKey &property : {garden, right})
        notices::send(Notice::SelectedOnMap, {.property = property});
    settle();
    EXPECT_EQ(g_Selected.solar.value().panels, 3u);
}

TEST_F(SolarView, AClickSwitchesAllPanelsThatAreDrawnThere)
{
    open(house);
    const struct {
        int width, enlarged, withSurroundings;
    } cases[] = {{2300, 22, 22}, {1500, 22, 21}, {1100, 21, 20}};
    for (const auto &[width, enlarged, withSurroundings] : cases) {
        frame.resize(width, 1800);
        for (const int zoom : {enlarged, withSurroundings}) {
            find()->repaint();
            EXPECT_EQ(find()->viewport().zoom(), zoom) << width;
            commandIn(frame, ID_SOLAR_ZOOM).trigger();
        }
    }
    find()->repaint();
    const int last = 9;
    rows().setFocus();
    click(placeOf(last));
    EXPECT_EQ(frame.focusWidget(), &rows()) << "the next building is one key away";
    EXPECT_TRUE(g_SolarNem.Panely[9].switchedOff && g_SolarNem.Panely[10].switchedOff);
    EXPECT_EQ(g_Selected.solar.value().panels, 9u);

    // Five metres on the ground to the east, nearly eight on the map, which is three panels.
    commandIn(frame, ID_SOLAR_M_HORZ).choose(50);
    find()->repaint();
    const double shift = 5 * 1.555;
    click(placeOf(0));
    EXPECT_FALSE(g_SolarNem.Panely[0].switchedOff);
    click(placeOf(0, shift));
    EXPECT_TRUE(g_SolarNem.Panely[0].switchedOff);

    // What isn't in sight can't be hit.
    commandIn(frame, ID_SOLAR_PA).trigger();
    find()->repaint();
    click(placeOf(1, shift));
    EXPECT_FALSE(g_SolarNem.Panely[1].switchedOff);
    commandIn(frame, ID_SOLAR_PA).trigger();

    const QRect before = find()->viewport().pixels();
    drag(placeOf(2, shift), placeOf(2, shift) + QPoint(40, 30));
    EXPECT_FALSE(g_SolarNem.Panely[2].switchedOff);
    EXPECT_EQ(find()->viewport().pixels(), before.translated(-40, -30));

    documents.closeAll();
    const Solar_Nem roof = stored(houseId);
    EXPECT_EQ(roof.ShiftX, 50);
    EXPECT_EQ(activePanels(roof), 8);
}

TEST_F(SolarView, TheModesWipeOverPanelsInOneDirection)
{
    open(house);
    commandIn(frame, ID_SOLAR_REMOVE).trigger();
    EXPECT_TRUE(commandIn(frame, ID_SOLAR_REMOVE).isChecked());
    drag(placeOf(1), placeOf(4)); // in a single leap
    EXPECT_EQ(activePanels(g_SolarNem), 7);
    EXPECT_EQ(g_Selected.solar.value().panels, 7u);
    g_SolarNem.changed = false;
    drag(placeOf(4), placeOf(1));
    EXPECT_EQ(activePanels(g_SolarNem), 7);
    EXPECT_FALSE(g_SolarNem.changed);

    commandIn(frame, ID_SOLAR_ADD).trigger();
    EXPECT_FALSE(commandIn(frame, ID_SOLAR_REMOVE).isChecked());
    drag(placeOf(0), placeOf(2));
    EXPECT_EQ(activePanels(g_SolarNem), 9);
    QTest::keyClick(find(), Qt::Key_Escape);
    EXPECT_FALSE(commandIn(frame, ID_SOLAR_ADD).isChecked());

    open(right);
    EXPECT_EQ(activePanels(stored(houseId)), 9);
}

TEST_F(SolarView, TheReviewReachesTheFileAndTheList)
{
    open(house);
    const auto iconOf = [this](const PropertyKey &property) {
        list().SelectRow(property);
        return cellOf(rows(), rows().currentRow(), "S").icons.value(0).cacheKey();
    };
    EXPECT_EQ(iconOf(house), look::icon("roof-unreviewed").cacheKey());
    commandIn(frame, ID_SOLAR_CHECK).trigger();
    EXPECT_EQ(iconOf(house), look::icon("roof-suitable").cacheKey());
    commandIn(frame, ID_SOLAR_NEVHODNE).trigger();
    EXPECT_EQ(iconOf(house), look::icon("roof-unsuitable").cacheKey());
    EXPECT_EQ(sheet.Parcely[0].solarUnsuitable, 1u);

    // What is done in an open valuation is kept by itself.
    EXPECT_FALSE(stored(houseId).isRejected());
    EXPECT_TRUE(g_Posudek.Keep(OnFailure::Tell));
    EXPECT_TRUE(stored(houseId).isRejected());

    // Loading the sheets again reads the files.
    commandIn(frame, ID_SOLAR_NEVHODNE).trigger();
    StartLoad(g_Posudek);
    EXPECT_FALSE(stored(houseId).solar_nevhodne);

    // An import has written it.
    writeRoof(houseId, {1'740'000, 6'345'000}, 5, 0);
    notices::send(Notice::SolarFilesChanged);
    EXPECT_EQ(g_Selected.solar.value().panels, 5u);

    documents.closeAll();
    g_Posudek.Close();
    EXPECT_EQ(g_SolarNem.IdKn_s, 0u);
    EXPECT_FALSE(g_SolarBuilding.property().isSet());
}

TEST_F(SolarView, QuickHandsJudgeTheRoofThatTheyWentTo)
{
    open(house);
    notices::post(Notice::SelectedInList, {.property = right});
    commandIn(frame, ID_SOLAR_CHECK).trigger();
    EXPECT_TRUE(g_SolarNem.solar_check);
    EXPECT_EQ(g_SolarNem.IdKn_s, rightsHouseId);
    EXPECT_FALSE(stored(houseId).solar_check);
}

TEST_F(SolarView, StaysWithABuildingThatMovesToTheSheetOfTheOffice)
{
    KN_Stavba_Ex imported;
    imported.IdKN = 42;
    imported.KATUZE_KOD = sheet.KU_Kod;
    AddRUIANStavba(*g_Posudek.sheets, {imported});
    writeRoof(42, {1'740'000, 6'345'000}, 5, 0);
    open({sheet.KU_Kod, 0, PropertyKind::Building, 42});
    EXPECT_FALSE(commandIn(frame, ID_POSUDEK_DEL_LV).isEnabled()) << "there is no sheet yet";

    sheet.Parcely[1].SOUCASTI_STAVBA.IdKN = 42;
    sheet.Parcely[1].hasBuildingPart = true;
    settlePropertySets(g_Posudek);
    notices::send(Notice::PropertyListChanged);
    settle();
    EXPECT_EQ(g_Selected.property, garden);
    EXPECT_EQ(g_Selected.solar.value().panels, 5u);
    EXPECT_TRUE(commandIn(frame, ID_SOLAR_CHECK).isEnabled());
    ASSERT_TRUE(commandIn(frame, ID_POSUDEK_DEL_LV).isEnabled());

    user.willAnswer({user::Answer::Yes});
    commandIn(frame, ID_POSUDEK_DEL_LV).trigger();
    settle();
    EXPECT_FALSE(find());
}

TEST_F(SolarView, AForeignFileIsNeitherShownNorWrittenOver)
{
    const QString path = solarFilePath(g_Posudek.folders.solar, houseId);
    const QByteArray foreign = "<Somebody><else>1</else></Somebody>";
    writeFileSafely(path, foreign);
    open(house);
    EXPECT_EQ(find()->warning(), "Chybná data - nelze zobrazit");
    for (const CommandId id : {ID_SOLAR_CHECK, ID_SOLAR_M_HORZ, ID_SOLAR_REMOVE})
        EXPECT_FALSE(commandIn(frame, id).isEnabled());
    documents.closeAll();
    EXPECT_TRUE(g_Posudek.Save());
    QByteArray present;
    ReadFileBytes(path, present);
    EXPECT_EQ(present, foreign);
}

TEST_F(SolarView, ABuildingThatCannotBeWrittenStaysUntilItCan)
{
    open(house);
    click(placeOf(0));
    const QString path = solarFilePath(g_Posudek.folders.solar, houseId);
    ASSERT_TRUE(QFile::remove(path) && QDir().mkpath(path + "/in its place"));
    EXPECT_FALSE(g_Posudek.Save());
    EXPECT_EQ(user.heard.size(), 1);
    open(right);
    EXPECT_EQ(user.heard.size(), 2);
    EXPECT_EQ(g_SolarNem.IdKn_s, houseId);
    documents.closeAll();
    EXPECT_EQ(user.heard.size(), 3);
    EXPECT_TRUE(g_SolarNem.changed);

    ASSERT_TRUE(QDir(path).removeRecursively());
    open(right);
    EXPECT_EQ(g_SolarNem.IdKn_s, rightsHouseId);
    EXPECT_EQ(activePanels(stored(houseId)), 10);
}
