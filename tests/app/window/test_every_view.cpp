// Sheets are loaded anew, replaced and removed, and the valuation is closed, while every kind of view is open and the
// user is in the middle of a word.
#include "app/window/program_fixture.h"
#include "foundation/files.h"
#include "inspector/selection.h"
#include "support/cut_controls.h"
#include "support/sample_valuation.h"
#include "support/tile_server.h"
#include "toolkit/forms/dateedit.h"
#include "toolkit/forms/formview.h"
#include "toolkit/frame/commandids.h"
#include "toolkit/look/look.h"
#include "valuation/access.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "valuation/protocols.h"
#include "views/chapters/photos/protocolview.h"
#include "views/chapters/places/accessview.h"
#include "views/datacard/cardwindow.h"
#include "views/valuation/headview.h"
#include "views/valuation/legalrelations.h"
#include "views/valuation/propertiespane.h"

#include <QDockWidget>
#include <QPlainTextEdit>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTabWidget>

using user::Answer;

namespace {

// A house with all chapters, and a second sheet that can go.
constexpr const char *firstSheet = "house_with_garden.xml", *secondSheet = "burdened_house.xml";

struct WrittenValuation {
    WrittenValuation()
    {
        SampleValuation sample(SampleValuation::House);
        sample.addSheet(secondSheet);
        g_Posudek.protokoly->add(g_Posudek.folders.protokoly, 1);
        sample.recalculate();
        g_Posudek.Save();
        g_Posudek.Close();
        EXPECT_TRUE(QDir().rename(sample.place.filePath("DATA"), folder.filePath("DATA")));
    }
    QTemporaryDir folder;
};

// Where something was typed; it is found there again in a view that was opened anew.
struct Place {
    QString kind;
    int page = 0;  // of the view's tabs
    QString box;   // its name
    int grid = -1; // or the cell: in which grid of the page,
    int row = 0, column = 0;

    std::string text() const
    {
        return (kind + QString(", page %1, ").arg(page)
                + (grid < 0 ? box : QString("grid %1, row %2, column %3").arg(grid).arg(row).arg(column)))
            .toStdString();
    }
};

class EveryView : WrittenValuation, public ProgramFixture {
protected:
    EveryView()
    {
        chooseFolders();
        writeTerritories();
        EXPECT_TRUE(QDir().rename(folder.filePath("DATA"), programFolder + "/DATA"));
        program.frame().resize(1366, 768);
        program.frame().show();
        EXPECT_TRUE(startProgram(program.shell()));
        maps.emplace();
    }

    // ---- the views

    static LV_Item &sheetOf(const char *fileName)
    {
        return **std::ranges::find(g_Posudek.sheets->items, QString(fileName), &LV_Item::fileName);
    }
    Documents &documents() { return program.shell().documents(); }
    // What a kind of view needs to be told, where there isn't just one for the whole valuation.
    static QString keyOf(const QString &kind)
    {
        if (kind == View_DKarta_Tabs::kind) {
            const auto houses = g_DKarty.current<DKartaStavba>();
            const auto house = std::ranges::find(houses, sheetOf(firstSheet).KU_Kod, &DKartaBase::KU);
            return View_DKarta_Tabs::documentKey({(*house).KU, (*house).IdKN});
        }
        if (kind == View_LV_JPV2::kind)
            return View_LV_JPV2::documentKey(sheetOf(firstSheet).key());
        if (kind == Pristup_View::kind)
            return QString::number(g_Posudek.pristupy->list.front().id);
        return kind == View_Protokol_Tabs::kind ? "1" : "";
    }
    void openAll()
    {
        for (const QString &kind : documents().allKinds())
            if (kind != View_PosudekList::kind) { // it is there while no valuation is open
                ASSERT_TRUE(documents().open(kind, keyOf(kind))) << kind.toStdString() << " needs a key above";
                settle();
            }
    }
    static QWidget &showPage(QWidget &view, int page)
    {
        auto *tabs = qobject_cast<QTabWidget *>(&view);
        if (!tabs)
            return view;
        tabs->setCurrentIndex(page);
        settle();
        return *tabs->currentWidget();
    }
    static QList<int> pagesOf(QWidget &view)
    {
        const auto *tabs = qobject_cast<QTabWidget *>(&view);
        QList<int> pages;
        for (int page = 0; page < (tabs ? tabs->count() : 1); ++page)
            if (!tabs || tabs->isTabVisible(page))
                pages << page;
        return pages;
    }

    // ---- typing

    static QString textOf(const QWidget &box)
    {
        const auto *line = qobject_cast<const QLineEdit *>(&box);
        return line ? line->text() : dynamic_cast<const QPlainTextEdit &>(box).toPlainText();
    }
    static bool takesText(const QWidget &box)
    {
        return (qobject_cast<const QLineEdit *>(&box) || qobject_cast<const QPlainTextEdit *>(&box)) && box.isVisible()
               && box.isEnabled() && !box.property("readOnly").toBool();
    }
    // A further figure, or another day; the input stays open.
    static void typeInto(QWidget &box, const QString &date = "7.8.2026")
    {
        box.setFocus();
        if (auto *day = qobject_cast<DateEdit *>(&box)) {
            day->selectAll();
            QTest::keyClicks(day, date);
        } else {
            QTest::keyClick(&box, Qt::Key_End, Qt::ControlModifier);
            QTest::keyClicks(&box, "7");
        }
    }
    // What people read, however it is written.
    static std::string figures(QString text) { return text.remove(QRegularExpression("[^0-9]")).toStdString(); }

    // Into all boxes of a page, the last of which is still open when the sheets are loaded anew.
    void typeIntoBoxes(QWidget &view, const QString &kind, int page)
    {
        const auto box = [&](const QString &name) { return showPage(view, page).findChild<QWidget *>(name); };
        QStringList names;
        for (const QWidget *each : showPage(view, page).findChildren<QWidget *>(QRegularExpression("^c-?\\d+$")))
            if (takesText(*each))
                names << each->objectName();
        std::map<QString, QString> typed;
        for (const QString &name : names)
            if (QWidget *each = box(name); each && takesText(*each)) { // it may go with what is typed into another
                typeInto(*each);
                places.push_back({kind, page, name});
            }
        for (const QString &name : names)
            if (const QWidget *each = box(name))
                typed[name] = textOf(*each);
        reload();
        for (const auto &[name, text] : typed)
            EXPECT_EQ(figures(textOf(*box(name))), figures(text)) << Place{kind, page, name}.text();
    }
    void typeIntoCells(QWidget &view, const QString &kind, int page)
    {
        const int grids = int(showPage(view, page).findChildren<Grid *>().size());
        for (int number = 0; number < grids; ++number) {
            const auto grid = [&] { return showPage(view, page).findChildren<Grid *>().value(number); };
            Grid *table = grid();
            const auto place = table && table->isVisible() ? editableCell(*table) : std::nullopt;
            if (!place)
                continue;
            const auto [row, column] = *place;
            places.push_back({kind, page, {}, number, row, column});
            SCOPED_TRACE(places.back().text());
            ASSERT_TRUE(table->edit(row, column));
            QWidget *box = QApplication::focusWidget();
            ASSERT_TRUE(box && table->isAncestorOf(box) && takesText(*box)) << box;
            typeInto(*box);
            const QString typed = textOf(*box);
            reload();
            EXPECT_TRUE(figures(grid()->row(row)[column].text()).starts_with(figures(typed))); // decimals may follow
        }
    }
    static std::optional<std::pair<int, int>> editableCell(const Grid &grid)
    {
        for (int row = 0; row < grid.rowCount(); ++row)
            for (int column = 0; column < int(grid.row(row).cells().size()); ++column)
                if (const Cell &cell = grid.row(row)[column]; cell.editable && !cell.hasChoices && !cell.isDate())
                    return std::pair(row, column);
        return {};
    }
    // In all places where something was typed.
    std::map<std::string, std::string> allTexts()
    {
        openAll();
        std::map<std::string, std::string> texts;
        for (const Place &place : places) {
            QWidget *view = documents().find(place.kind, keyOf(place.kind));
            documents().activate(view);
            const QWidget &page = showPage(*view, place.page);
            if (place.grid < 0) {
                const auto *box = page.findChild<QWidget *>(place.box);
                EXPECT_TRUE(box) << place.text();
                texts[place.text()] = box ? textOf(*box).toStdString() : "";
            } else {
                const auto *grid = page.findChildren<Grid *>().value(place.grid);
                const bool exists = grid && place.row < grid->rowCount();
                EXPECT_TRUE(exists) << place.text();
                texts[place.text()] = exists ? grid->row(place.row)[place.column].text().toStdString() : "";
            }
        }
        return texts;
    }

    // The next thing that happens finds this date half typed.
    void typeDate(const QString &date)
    {
        auto *box = control<DateEdit>(*documents().open(View_PosudekHead::kind), "Zpracováno ke dni");
        typeInto(*box, date);
        const Place place{View_PosudekHead::kind, 0, box->objectName()};
        allTyped.at(place.text()) = date.toStdString();
    }
    void expectAllTyped(const char *after)
    {
        for (const auto &[place, text] : allTexts())
            EXPECT_EQ(text, allTyped.at(place)) << place << ", after " << after;
    }

    // ---- what can be seen

    void expectWholeForms(QWidget &page, const std::string &name)
    {
        auto views = page.findChildren<MyFormView *>();
        if (auto *view = qobject_cast<MyFormView *>(&page))
            views << view;
        for (const int width : {1280, 1366, 1500, 1600, 1920, 2400}) {
            program.frame().resize(width, 720);
            for (int round = 0; round < 8; ++round) // pictures and long texts grow one after the other
                settle();
            for (const MyFormView *view : views) {
                EXPECT_EQ(cutControls(*view->widget()), "") << name << " at " << width;
                EXPECT_EQ(view->horizontalScrollBar()->maximum(), 0) << name << " at " << width;
            }
            for (const Grid *table : page.findChildren<Grid *>())
                EXPECT_TRUE(!table->isVisible() || table->horizontalScrollBar()->maximum() == 0)
                    << name << " at " << width << ": " << table->headings().join(", ").toStdString();
        }
    }

    // ---- what happens meanwhile

    void reload() { ASSERT_TRUE(command(program, ID_POSUDEK_RUIAN)); }
    void replaceSecondSheet()
    {
        QFile sheet(QString(SAMPLES_DIR) + '/' + secondSheet);
        ASSERT_TRUE(sheet.open(QIODevice::ReadOnly));
        const QByteArray newer = sheet.readAll().replace("15.09.2026", "16.09.2026");
        QDir().mkpath(place.path() + "/newer");
        ASSERT_TRUE(writeFileSafely(place.path() + "/newer/" + secondSheet, newer));
        chooseInNextDialog(secondSheet, place.path() + "/newer");
        user.willAnswer({Answer::Yes, Answer::Yes});
        ASSERT_TRUE(command(program, ID_POSUDEK_LV_XML));
        EXPECT_EQ(sheetOf(secondSheet).Platnost.date().day(), 16);
    }
    void remove(const char *fileName)
    {
        const std::size_t before = g_Posudek.sheets->items.size();
        g_Selected.select(sheetOf(fileName).key());
        user.willAnswer({Answer::Yes});
        ASSERT_TRUE(command(program, ID_POSUDEK_DEL_LV));
        EXPECT_EQ(g_Posudek.sheets->items.size(), before - 1);
    }
    // What was about a property has closed, all else can still be looked at.
    void expectViewsWithoutProperties()
    {
        EXPECT_TRUE(documents().views(View_DKarta_Tabs::kind).isEmpty());
        EXPECT_TRUE(documents().views(View_LV_JPV2::kind).isEmpty());
        for (QWidget *view : documents().views())
            for (const int page : pagesOf(*view)) {
                documents().activate(view);
                showPage(*view, page);
            }
    }
    void closeValuation()
    {
        user.willAnswer({Answer::Yes});
        ASSERT_TRUE(command(program, ID_POSUDEK_CLOSE));
        EXPECT_FALSE(g_Posudek.isOpen());
    }

    std::vector<Place> places;
    std::map<std::string, std::string> allTyped;
    Program program;
    std::optional<TileServer> maps;
};

} // namespace

TEST_F(EveryView, KeepsWhatIsTypedThroughReloadsReplacedSheetsAndClosing)
{
    openOnlyValuation(program);
    notices::post(Notice::SelectedCard, {.property = sheetOf(firstSheet).key(&sheetOf(firstSheet).Parcely.front())});
    openAll();
    EXPECT_TRUE(g_Selected.property.isItem());
    for (const QString &kind : documents().allKinds())
        if (QWidget *view = documents().find(kind, keyOf(kind)))
            for (const int page : pagesOf(*view)) {
                documents().activate(view);
                typeIntoBoxes(*view, kind, page);
                typeIntoCells(*view, kind, page);
            }
    EXPECT_GT(places.size(), 100u);
    allTyped = allTexts();

    typeDate("8.8.2026");
    replaceSecondSheet();
    expectAllTyped("replacing a sheet");
    typeDate("9.8.2026");
    remove(secondSheet);
    expectAllTyped("removing it");
    typeDate("10.8.2026");
    closeValuation();
    openOnlyValuation(program);
    expectAllTyped("closing the valuation");
    remove(firstSheet);
    expectViewsWithoutProperties();
    closeValuation();
    program.frame().closeUnasked();
}

// From a laptop's screen at 150 % on, with both panes open.
TEST_F(EveryView, ShowsItsFormsWholeAtEveryWidth)
{
    look::apply(*qApp);
    openOnlyValuation(program);
    g_Posudek.metodika->ZemedelskePozemky = true; // two more columns for the parcels
    program.frame().resize(1280, 720);
    notices::post(Notice::SelectedCard, {.property = sheetOf(firstSheet).key(&sheetOf(firstSheet).Parcely.front())});
    settle();
    for (const auto *pane : program.frame().findChildren<QDockWidget *>(QRegularExpression("PropertyList|Inspector")))
        ASSERT_TRUE(pane->isVisible()) << pane->objectName().toStdString();
    for (const QString &kind : documents().allKinds())
        if (kind != View_PosudekList::kind) {
            QWidget *view = documents().open(kind, keyOf(kind));
            for (const int page : pagesOf(*view))
                expectWholeForms(showPage(*view, page), QString("%1, page %2").arg(kind).arg(page).toStdString());
        }
    program.frame().closeUnasked();
}
