#include "foundation/files.h"
#include "reports/sections/naming.h"
#include "support/cards_fixture.h"
#include "support/cells.h"
#include "support/read_workbook.h"
#include "support/test_desktop.h"
#include "support/test_frame.h"
#include "support/test_program.h"
#include "support/word_sample.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/grid/header.h"
#include "valuation/methodology.h"
#include "views/analysis/overview/overviewcolumns.h"
#include "views/analysis/overview/overviewgrid.h"
#include "views/analysis/overview/overviewview.h"

#include <QCheckBox>
#include <QClipboard>
#include <QDialog>
#include <QScrollBar>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using user::Answer;

namespace {

constexpr char name[] = "Nemovitost", market[] = "Ceny přehled (současný stav): Tržní/Obvyklá",
               futureMarket[] = "Ceny přehled (budoucí stav): Tržní/Obvyklá";

class OverviewView : public CardsFixture, public TestFrame {
protected:
    OverviewView()
    {
        houseCard().CenyRekap.Cena = 5'000'000;
        flatCard().CenyRekap.Cena = 3'000'000;
        installOverview(shell);
        shell.SetMode(FrameMode::Valuation);
        frame.resize(1366, 768);
        frame.show();
        commands.run(ID_POSUDEK_NEMOVITOSTI);
        notices::receive(Notice::SelectedInOverview, &shell,
                         [this](const PropertyNotice &data) { announced.push_back(data.property); });
        QApplication::processEvents();
    }
    ~OverviewView() override { documents.closeAll(); }

    View_NemPrehled &view() { return *static_cast<View_NemPrehled *>(documents.find(View_NemPrehled::kind)); }
    NemPrehled_GridCtrl &grid() { return view().table(); }

    static std::vector<PropertyKey> keysOf(const std::vector<const OverviewRow *> &properties)
    {
        std::vector<PropertyKey> keys;
        for (const OverviewRow *property : properties)
            keys.push_back(property->key);
        return keys;
    }
    int column(const ColumnName &heading) { return heading.in(grid()); }
    const Cell &cell(const PropertyKey &property, const ColumnName &column)
    {
        return cellOf(grid(), rowOf(property), column);
    }
    int rowOf(const PropertyKey &property) { return grid().rowOf(qHash(property)); }
    void click(const PropertyKey &property, Qt::KeyboardModifiers modifiers = {})
    {
        QTest::mouseClick(grid().viewport(), Qt::LeftButton, modifiers,
                          grid().cellRect(rowOf(property), column(name)).center());
        QApplication::processEvents();
    }
    // By the button in the heading; the first entry of its list stands for all.
    void untickInFilter(const ColumnName &heading, const QString &text)
    {
        inNextDialog([text](QWidget &dialog) {
            Grid &list = *dialog.findChild<Grid *>();
            for (int row = 0; row < list.rowCount(); ++row)
                if (list.row(row)[0].text() == text)
                    list.row(row)[0] = false;
            static_cast<QDialog &>(dialog).accept();
        });
        QWidget *header = grid().findChild<GridHeader *>();
        const QPoint button(grid().cellRect(grid().shownRows().front(), column(heading)).right() - 10,
                            header->height() - 14);
        QTest::mouseClick(header, Qt::LeftButton, {}, button);
    }
    template <class Content> void tell(const NoticeOf<Content> &notice, const std::type_identity_t<Content> &data = {})
    {
        notices::post(notice, data);
        QApplication::processEvents();
    }
    void press(const ControlName &name) { control(view(), name)->click(); }

    TestProgram program;
    TestDesktop desktop;
    std::vector<PropertyKey> announced;
};

} // namespace

TEST_F(OverviewView, SumsUpWhatItsFiltersLetThrough)
{
    EXPECT_EQ(grid().rowCount(), 6);
    EXPECT_EQ(cell(house, market).text(), "5 000 000");
    EXPECT_EQ(cell(secondFlat, market).ground, look::Colour::RedMark);
    EXPECT_EQ(sumText(grid(), "KÚ"), "SOUČTY:");
    EXPECT_EQ(sumText(grid(), name), "");
    EXPECT_EQ(sumText(grid(), market), "8 000 000");

    untickInFilter("Typ", "Stavby (vč. staveb součástí)");
    EXPECT_THAT(keysOf(grid().shownProperties()), testing::UnorderedElementsAre(garden, flat, secondFlat, field));
    EXPECT_EQ(sumText(grid(), name), "4 / 6 nemovitostí");
    EXPECT_EQ(sumText(grid(), market), "3 000 000");

    untickInFilter("Druh", "zahrada");
    tell(Notice::ValuesChanged);
    EXPECT_EQ(sumText(grid(), name), "3 / 6 nemovitostí");
    EXPECT_EQ(sumText(grid(), "Výměra p."), cell(field, "Výměra p.").text());
}

TEST_F(OverviewView, FollowsTheCardsAndKeepsOrderAndSelection)
{
    grid().sortBy(column(market), Qt::DescendingOrder);
    click(flat);
    flatCard().CenyRekap.Cena = 7'000'000;
    tell(Notice::ValuesChanged, {.onlyOf = flat.id});
    EXPECT_EQ(grid().shownProperties().front()->key, flat);
    EXPECT_EQ(sumText(grid(), market), "12 000 000");

    view().hide();
    houseCard().CenyRekap.Necenotvorna = true;
    tell(Notice::ValuesChanged, {.onlyOf = house.id});
    view().show();
    QApplication::processEvents();
    EXPECT_EQ(sumText(grid(), market), "7 000 000");
    EXPECT_THAT(keysOf(grid().selectedProperties()), ElementsAre(flat));
}

TEST_F(OverviewView, TellsOfOneSelectedRowAndFollowsTheOthersSilently)
{
    click(garden);
    click(field, Qt::ControlModifier);
    EXPECT_THAT(announced, ElementsAre(garden));

    for (const auto *notice : {&Notice::SelectedInList, &Notice::SelectedOnMap, &Notice::SelectedCard}) {
        tell(*notice, {.property = flat});
        EXPECT_THAT(keysOf(grid().selectedProperties()), ElementsAre(flat));
        tell(*notice, {.property = {flat.territory, flat.sheet, PropertyKind::Sheet}});
        EXPECT_THAT(grid().selectedProperties(), IsEmpty());
    }
    EXPECT_THAT(announced, ElementsAre(garden));
}

TEST_F(OverviewView, StaysInFrontOfWhatOpensWithItsSelection)
{
    documents.add({.name = "map", .create = [](const QString &) { return new QWidget; }});
    const auto openMap = [this] { documents.open("map"); };
    const auto pick = [&](Qt::KeyboardModifiers modifiers) {
        QTest::mouseClick(grid().viewport(), Qt::LeftButton, modifiers, grid().cellRect(0, column(name)).center());
        QMetaObject::invokeMethod(&shell, openMap, Qt::QueuedConnection); // as the notice's earlier receivers do
        QApplication::processEvents();
        QApplication::processEvents();
    };
    for (const Qt::KeyboardModifier modifier : {Qt::ControlModifier, Qt::NoModifier}) {
        pick(modifier);
        EXPECT_TRUE(documents.find("map"));
        EXPECT_EQ(documents.active(), &view());
    }
}

TEST_F(OverviewView, HasTheFutureStateOnlyWhileItIsValued)
{
    auto *box = control<QCheckBox>(view(), "Budoucí stav: Ceny přehled");
    EXPECT_FALSE(box->isVisible());
    g_Posudek.metodika->CenaSB = true;
    houseCard().CenyRekap.Cena_Budouci = 6'000'000;
    tell(Notice::CardsChanged);
    ASSERT_TRUE(box->isVisible());
    box->click();
    EXPECT_TRUE(grid().viewport()->rect().contains(grid().cellRect(0, column(futureMarket))));
    click(house);
    QTest::keyClick(&grid(), Qt::Key_C, Qt::ControlModifier);
    EXPECT_THAT(QApplication::clipboard()->text().toStdString(), HasSubstr("\t6 000 000\t"));

    g_Posudek.metodika->CenaSB = false;
    tell(Notice::CardsChanged);
    EXPECT_FALSE(box->isChecked());
    EXPECT_EQ(sumText(grid(), futureMarket), "");
}

TEST_F(OverviewView, KeepsNamesAndPricesInSightUntilTheUserScrolls)
{
    const auto resize = [this](int width) {
        view().setFixedWidth(width);
        QApplication::processEvents();
    };
    const auto isInSight = [this](const ColumnName &heading) {
        const QRect place = grid().cellRect(0, column(heading));
        return grid().viewport()->rect().contains(place)
               && (column(heading) == column(name) || place.left() > grid().cellRect(0, column(name)).right());
    };
    resize(560);
    EXPECT_TRUE(isInSight(name) && isInSight(market));
    resize(1300);
    EXPECT_TRUE(isInSight("Výměra p.") && isInSight(market));
    resize(400);
    EXPECT_TRUE(isInSight(name));
    resize(775);
    EXPECT_EQ(grid().horizontalScrollBar()->maximum(), 0) << "each property has two strips";

    resize(560);
    for (int step = 0; step < 10; ++step)
        QTest::keyClick(&grid(), Qt::Key_Left);
    resize(570);
    tell(Notice::ValuesChanged);
    EXPECT_TRUE(isInSight("Výměra p."));
}

TEST_F(OverviewView, LeavesRoomForThePricesInANarrowWindow)
{
    for (const int width : {560, 400}) {
        view().setFixedWidth(width);
        QApplication::processEvents();
        grid().bringIntoSight(column(market));
        QTest::keyClick(&grid(), Qt::Key_Down);
        const QRect price = grid().cellRect(0, column(market)), property = grid().cellRect(0, column(name));
        EXPECT_TRUE(grid().viewport()->rect().contains(price)) << width;
        EXPECT_EQ(property.left() > 0, width == 560);
        EXPECT_LT(property.right(), price.left());
    }
}

TEST_F(OverviewView, RemovesTheMarkedPropertiesFromTheSubject)
{
    user.willAnswer({Answer::No, Answer::Yes});
    const auto remove = [this] {
        inNextMenu("Vyřadit označené");
        press("Další funkce");
        QApplication::processEvents();
    };
    remove();
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("Nejsou vybrané"));
    click(house);
    click(flat, Qt::ControlModifier);
    remove();
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("Označené nemovitosti: 2"));
    EXPECT_EQ(grid().rowCount(), 6);

    remove();
    EXPECT_EQ(sumText(grid(), market), "");
    EXPECT_THAT(grid().selectedProperties(), IsEmpty());
    EXPECT_FALSE(houseCard().inSubject);
    reopen();
    view().refresh();
    EXPECT_THAT(keysOf(grid().shownProperties()),
                testing::UnorderedElementsAre(garden, secondFlat, field, buildingRight));
}

TEST_F(OverviewView, ExportsTheShownRowsInTheirOrder)
{
    card<DKartaJednotka>(secondFlat).CenyRekap.Necenotvorna = true;
    flatCard().CenyRekap.Podil_Zadan = true;
    flatCard().CenyRekap.Podil_Hodnota = 0.5;
    tell(Notice::ValuesChanged);
    untickInFilter("Typ", "Parcely (bez staveb)");
    grid().sortBy(column(market), Qt::DescendingOrder);
    user.willAnswer({Answer::Yes});
    press("export");
    const QString path = g_Posudek.folders.exports + "/PrehledNemovitosti.xlsx";
    ASSERT_THAT(desktop.opened, ElementsAre(path));
    const QStringList read = readWorkbook(path);
    const QString cells =
        read.filter(QRegularExpression("^Nemovitosti!")).replaceInStrings("Nemovitosti!", "").join('\n');
    EXPECT_TRUE(read.contains("active=Nemovitosti"));
    EXPECT_THAT(cells.split('\n'),
                IsSupersetOf({"F3='pozemek, stavba'", "H3=386", "L3='zástavní právo banky, ostatní omezení (celkem 3)'",
                              "P3=5000000.0", "F4='podíl: jednotka'", "P4=1500000", "P6='necenotvorná'",
                              "G8='CELKEM (podle filtru)'", "P8='=SUBTOTAL(109,P3:P6)' -> 6500000", "G9='CELKEM'",
                              "H9='=SUM(H3:H6)' -> 386"}));
    EXPECT_THAT(cells.toStdString(), testing::Not(testing::ContainsRegex("\n(X9|AM9)='"))); // a unit price, the future
    EXPECT_THAT(cells.toStdString(), testing::ContainsRegex("38-38:15 39-39:16h .* 61-61:15h"));

    // The template has the window's columns, with units as reports write them.
    const auto columns = overviewColumns();
    QStringList titles = cells.split('\n').filter(QRegularExpression("^[A-Z]+2="));
    EXPECT_EQ(titles.filter("m²").size(), 2);
    titles.replaceInStrings("m²", "m2").replaceInStrings("m³", "m3");
    ASSERT_EQ(titles.size(), std::ssize(columns));
    for (std::size_t column = 0; column < columns.size(); ++column)
        EXPECT_EQ(titles[qsizetype(column)].section('\'', 1, 1), columns[column].title);
}

TEST_F(OverviewView, OpensNoOlderWorkbookAfterAFailure)
{
    ASSERT_TRUE(writeFileSafely(g_Posudek.folders.exports + "/PrehledNemovitosti.xlsx", "older"));
    const TestProgram other(place.path());
    user.willAnswer({Answer::Yes, Answer::Yes}); // what the program hasn't written is only replaced on demand
    press("export");
    EXPECT_THAT(user.heard.last().toStdString(), HasSubstr("Nelze načíst šablonu"));
    EXPECT_THAT(desktop.opened, IsEmpty());
}

TEST_F(OverviewView, WritesTheMarkedOrTheShownPropertiesToWord)
{
    g_Posudek.metodika->SetupPrintPrehled.NEM_MAP = 2;
    const auto written = [this](bool onlyMarked) {
        inNextDialog([onlyMarked](QWidget &dialog) {
            if (!onlyMarked)
                control<QAbstractButton>(dialog, "Všechny podle aktuálního filtru")->click();
            static_cast<QDialog &>(dialog).accept();
        });
        press("vypsat");
        const QString path = g_Posudek.folders.exports + "/PrehledNemovitosti.docx";
        EXPECT_THAT(Sample::faults(path), IsEmpty());
        QStringList lines = Sample::foreignReading(path).split('\n');
        lines.replaceInStrings(QChar(QChar::Nbsp), " ");
        EXPECT_EQ(lines.first(), "Obsah");
        std::vector<PropertyKey> found;
        for (const PropertyKey &property : {house, garden, flat, secondFlat, buildingRight})
            if (lines.contains(propertyName(property.kind, {}, g_DKarty.find(keyOf(property))).simplified()))
                found.push_back(property);
        return found;
    };
    untickInFilter("Typ", "Parcely (bez staveb)");
    click(house);
    click(secondFlat, Qt::ControlModifier);
    EXPECT_THAT(written(true), ElementsAre(house, secondFlat));
    EXPECT_THAT(written(false), ElementsAre(house, flat, secondFlat, buildingRight));
    EXPECT_EQ(desktop.opened.size(), 2);
}
