// A map in a form: what people see of it while it is drawn, when something else is wanted meanwhile, and when it fails.
#include "views/map/pictures/formmap.h"

#include "foundation/folders.h"
#include "support/controls.h"
#include "support/tile_server.h"
#include "toolkit/forms/picturebox.h"
#include "valuation/open/openvaluation.h"

#include <QDir>
#include <QLabel>
#include <QTemporaryDir>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char *picture = "Dům", *busy = "Mapa se připravuje: Dům", *failure = "Proč mapa chybí: Dům";

struct FormWithMap : testing::Test {
    FormWithMap()
    {
        folders().mapCache = place.filePath("cache");
        forgetTiles();
        g_Posudek.folders.work = place.filePath("temp/work");
        QDir().mkpath(g_Posudek.folders.work);
    }
    ~FormWithMap() override
    {
        form.reset();
        g_Posudek.folders = {};
        folders() = {};
    }

    static void forgetTiles()
    {
        QDir(folders().mapCache).removeRecursively();
        QDir().mkpath(folders().mapCache);
    }
    // Each distance has a circle of its own colour.
    static QRgb colourOf(quint32 metres) { return 0xFF000000 | metres; }
    MapSketch sketch() const
    {
        constexpr geo::Point centre{1'604'000, 6'461'000};
        constexpr int diameter = 60, width = 20;
        geo::Box box{centre, centre};
        geo::ExpandBox(box, 100);
        const QRgb colour = colourOf(distance);
        return {{.box = box}, [=](MapCanvas &canvas) { canvas.drawCircle(centre, diameter, {colour, width}); }};
    }
    void choose(quint32 metres)
    {
        distance = metres;
        map->update();
    }
    bool isDrawn() const
    {
        return QTest::qWaitFor([this] { return !isShown(*form, busy); }, 60'000);
    }
    bool isEmpty() const { return control<PictureBox>(*form, picture)->isEmpty(); }
    bool showsDistance(quint32 metres) const
    {
        const QImage file(g_Posudek.folders.work + "/map.png");
        return !isEmpty() && file.pixel(file.rect().center() + QPoint(30, 0)) == colourOf(metres);
    }
    static QStringList files(const QString &folder)
    {
        return QDir(folder).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }

    QTemporaryDir place;
    TileServer server;
    quint32 distance = 20;
    std::unique_ptr<Form> form = std::make_unique<Form>();
    FormMap *map = new FormMap(*form, {.unit = "m",
                                       .distances = {20, 50},
                                       .shown =
                                           [this] {
                                               return ShownMap{.fileName = "map.png",
                                                               .distance = distance,
                                                               .subject = "house",
                                                               .sketch = [this] { return sketch(); }};
                                           },
                                       .setDistance = [this](quint32 metres) { distance = metres; },
                                       .height = 300,
                                       .name = picture});
};

} // namespace

TEST_F(FormWithMap, TheFormerPictureStaysUntilTheLastOneWantedIsThere)
{
    server.behave(TileServer::Slow);
    map->update();
    EXPECT_TRUE(isShown(*form, busy) && isShown(*form, picture));
    EXPECT_TRUE(isEmpty());
    server.behave(TileServer::Good);
    ASSERT_TRUE(isDrawn());
    EXPECT_TRUE(showsDistance(20));
    const int width = form->sizeHint().width();

    forgetTiles();
    server.behave(TileServer::Slow);
    choose(50);
    choose(100);
    choose(200);
    EXPECT_FALSE(isEmpty());
    EXPECT_TRUE(isShown(*form, busy));
    EXPECT_EQ(form->sizeHint().width(), width) << "what stands beside it would jump";
    server.behave(TileServer::Good);
    ASSERT_TRUE(isDrawn());
    EXPECT_TRUE(showsDistance(200));

    choose(50);
    choose(0);
    EXPECT_FALSE(isShown(*form, picture) || isShown(*form, busy));
    QTest::qWait(200);
    EXPECT_THAT(files(g_Posudek.folders.work), IsEmpty());
}

TEST_F(FormWithMap, AFailureIsToldInItsPlaceAndTriedAgainWhenWanted)
{
    server.behave(TileServer::Failing);
    map->update();
    ASSERT_TRUE(isDrawn());
    EXPECT_TRUE(isShown(*form, failure));
    EXPECT_FALSE(isShown(*form, picture));

    server.behave(TileServer::Good);
    map->update();
    EXPECT_FALSE(isShown(*form, busy)) << "only when wanted";
    const auto labels = control<QWidget>(*form, failure)->findChildren<QLabel *>();
    emit(*std::ranges::find_if(labels, [](const QLabel *label) {
        return label->text().contains("Zkusit znovu");
    }))->linkActivated("#");
    ASSERT_TRUE(isDrawn());
    EXPECT_FALSE(isEmpty());
    EXPECT_FALSE(isShown(*form, failure));
}

TEST_F(FormWithMap, NothingIsWrittenOnceTheFormOrTheValuationIsClosed)
{
    const QString temp = QFileInfo(g_Posudek.folders.work).path();
    server.behave(TileServer::Slow);
    map->update();
    ASSERT_TRUE(QTest::qWaitFor([this] { return !server.paths().isEmpty(); }, 60'000));
    form.reset(); // would wait for the tiles until they are given up
    EXPECT_THAT(files(g_Posudek.folders.work), IsEmpty());
    EXPECT_THAT(files(temp), ElementsAre("work"));
}

TEST_F(FormWithMap, AMapThatIsReadyAfterItsValuationIsClosedLeavesNothing)
{
    map->update();
    QDir().rmdir(g_Posudek.folders.work);
    ASSERT_TRUE(isDrawn());
    EXPECT_THAT(files(place.filePath("temp")), IsEmpty());
}
