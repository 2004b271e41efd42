// The way of a valuation through the real windows, from an empty computer to the report that is signed, its PDF and the
// bank's archive; and the same report once more on the next day.
#include "app/views/setupdlg.h"
#include "app/window/program_fixture.h"
#include "chapters/attachments.h"
#include "documents/pdf/pdf.h"
#include "documents/word/worddocument.h"
#include "foundation/zip.h"
#include "reports/whole/posudekwriter.h"
#include "support/test_desktop.h"
#include "support/test_files.h"
#include "support/tile_server.h"
#include "toolkit/frame/aboutdialog.h"
#include "toolkit/frame/commandids.h"
#include "views/chapters/settings/identitydialog.h"
#include "views/datacard/editor_fixture.h"
#include "views/reports/optionsdialog.h"
#include "views/server/bankexportdialog.h"
#include "views/server/banksettings.h"
#include "views/valuation/newvaluationdialog.h"
#include "views/valuation/propertiespane.h"

#include <QToolBar>

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using user::Answer;

namespace {

constexpr int pagesOfPlan = 2;
enum Control { Ok = 1, Save = 1002, Heading = 1058, Table = 1166, Add = 1213 };

// What leaves the house.
struct Outputs {
    std::string report, bankDocument;
    int reportPages = 0, allPages = 0;
};

class WholeWay : public ProgramFixture {
protected:
    WholeWay()
    {
        for (const char *part : {"BIN", "MerixLayout", "libMerixPdf.so"})
            QFile::link(QDir(PROGRAM_FOLDER).absoluteFilePath(part), programFolder + '/' + part);
        writeTerritories();
    }

    // ---- the program

    void start()
    {
        program.emplace();
        program->frame().resize(1366, 768);
        program->frame().show();
        ASSERT_TRUE(startProgram(program->shell()));
        maps.emplace();
    }
    void end()
    {
        user.willAnswer({Answer::Yes});
        program->frame().close();
        ASSERT_FALSE(g_Posudek.isOpen());
        maps.reset();
        program.reset();
    }
    void run(CommandId id) { ASSERT_TRUE(command(*program, id)) << id; }
    // The view that a command opens.
    QWidget &open(CommandId id)
    {
        run(id);
        return *program->shell().documents().active();
    }
    Grid &properties() { return *program->frame().findChild<LVView *>()->findChild<Grid *>(); }
    void clickProperty(const QString &text)
    {
        Grid &list = properties();
        for (int row = 0; row < list.rowCount(); ++row)
            for (int column = 0; column < 3; ++column)
                if (list.row(row)[column].text().contains(text)) {
                    clickCell(list, row, column);
                    return settle();
                }
        FAIL() << "no property is called " << text.toStdString();
    }
    // Selecting a property shall open that view of it, too.
    void switchOn(const QString &text)
    {
        for (QAction *action : program->frame().findChild<LVView *>()->findChild<QToolBar *>()->actions())
            if (action->text() == text && !action->isChecked())
                action->trigger();
    }
    CardTab &openTab(TabId id)
    {
        auto *card = qobject_cast<View_DKarta_Tabs *>(program->shell().documents().active());
        if (!card || !card->isPageVisible(int(id)))
            throw std::runtime_error("no such tab");
        card->showPage(int(id));
        settle();
        return *card->currentTab();
    }

    // ---- the steps of the way

    void confirmFolders()
    {
        inNextDialog<SetupDlg>([](SetupDlg &dialog) { press(dialog, Save); });
        user.willAnswer({Answer::Yes});
        settle();
        EXPECT_FALSE(program->frame().isVisible()) << "the folders hold from the next start on";
        maps.reset();
        program.reset();
    }
    void readNotes()
    {
        inNextDialog<AboutDialog>([](AboutDialog &dialog) { dialog.reject(); });
        settle();
    }
    void introduceAppraiser()
    {
        inNextDialog<IdentityDialog>([](IdentityDialog &dialog) {
            type(dialog, 1227, "Květoslava");
            type(dialog, 1228, "Měřičková");
            press(dialog, 1204);
            press(dialog, Save);
        });
        run(ID_UVOD_SETUP_ZPRACOVATEL);
        inNextDialog<SetupBankCSDlg>([](SetupBankCSDlg &dialog) {
            press(dialog, 2308);
            type(dialog, 1097, "4711");
            press(dialog, Save);
        });
        run(ID_UVOD_SETUP_BANK_CS);
    }
    void beginValuation()
    {
        inNextDialog<PosudekNewDlg>([](PosudekNewDlg &dialog) {
            type(dialog, 1007, "12");
            type(dialog, Heading, "Dům");
            press(dialog, 1059);
        });
        run(ID_POSUDEK_NEW);
        chooseInNextDialog("house_with_garden.xml", SAMPLES_DIR);
        user.willAnswer({Answer::Yes});
        run(ID_POSUDEK_LV_XML);
    }
    void valueOnlyTheHouse()
    {
        run(ID_POSUDEK_SELECT);
        for (const char *land : {"zahrada", "ostatní plocha"}) {
            clickProperty(land);
            QTest::keyClick(&properties(), Qt::Key_Space);
            settle();
        }
        run(ID_POSUDEK_SELECT);
    }
    void fillHead()
    {
        QWidget &head = open(ID_POSUDEK_HEAD);
        type(head, Heading, "Rodinný dům ve Větrném Jeníkově");
        type(head, 1195, "15.9.2026");
        type(head, 1179, "22.9.2026");
        type(head, 1228, "Jeřábek");
        press(head, 1204);
        inNextMenu("Česká spořitelna");
        press(head, 1654);
    }
    void valueHouse()
    {
        choose(open(ID_POSUDEK_METODIKA), 5001, "Obvyklá cena");
        switchOn("d.karta");
        clickProperty("č.p.");
        choose(openTab(TabId::Energy), 2618, "Ne");
        type(openTab(TabId::Condition), 3951, "25");

        CardTab &space = openTab(TabId::EnclosedSpace);
        type(space, 1802, "2");
        type(space, 2223, "600");
        type(space, 2026, "7000,-");
        EXPECT_EQ(shown(space, 1014), "3 150 000");

        CardTab &areas = openTab(TabId::Areas);
        press(areas, Add);
        typeInCell(grid(areas, Table), 0, 4, "12*10");

        CardTab &income = openTab(TabId::Income);
        press(income, 1214);
        typeInCell(grid(income, 1167), 0, 3, "120");
        typeInCell(grid(income, 1082), 0, 1, "150");
        type(income, 1375, "5");
        EXPECT_EQ(shown(income, 1058), "4 320 000");
    }
    void addComparable()
    {
        QWidget &offers = open(ID_SROVN_REALITY);
        press(offers, Add);
        type(offers, Heading, "Dům v sousední obci");
        type(offers, 1243, "100");
        type(offers, 1057, "5000000");
        ASSERT_TRUE(takeOverInput());
        settle();
    }
    void addFiles()
    {
        clickProperty("č.p.");
        QWidget &photos = open(ID_NEM_FOTO);
        chooseInNextDialog("dum.jpg", QFileInfo(photoFile(place.path() + "/camera/dum.jpg", {400, 300})).path());
        press(photos, 8500);
        type(photos, 8501, "Pohled z ulice");

        QWidget &sources = open(ID_NEM_PODKLADY);
        chooseInNextDialog("plan.pdf", QFileInfo(pdfFile(place.path() + "/camera/plan.pdf", pagesOfPlan)).path());
        clickCell(grid(sources, 1186), 0, 5);
    }

    // The two commands, each of which opens what it has written.
    void writeReport()
    {
        inNextDialog<NemPrehledExportDlg>([](NemPrehledExportDlg &dialog) { press(dialog, Ok); });
        run(ID_POSUDEK_WORD);
        run(ID_POSUDEK_PDF);
        EXPECT_THAT(desktop.opened, ElementsAre(reportPath(g_Posudek), GetReportPdfNames(g_Posudek).withAttachments));
    }
    // Which writes the report and its PDF anew.
    Outputs exportToBank()
    {
        inNextDialog<Export_CS_Dlg>([](Export_CS_Dlg &dialog) {
            choose(dialog, "Předmět ocenění", "Rodinný dům bez nebytových prostor");
            press(dialog, Save);
            dialog.reject(); // unless it has closed itself
        });
        run(ID_ZAVER_SEND_BANK);
        EXPECT_THAT(user.heard.back().toStdString(),
                    HasSubstr("Export byl dokončen.")); // no older files are read below

        Outputs written;
        written.report = WordDocument(reportPath(g_Posudek)).plainText().replace(QChar::Nbsp, ' ').toStdString();
        const ReportPdfNames names = GetReportPdfNames(g_Posudek);
        PdfLibraryHolder pdf;
        EXPECT_EQ(pdf.LoadFile(names.report, written.reportPages), 0);
        EXPECT_EQ(pdf.LoadFile(names.withAttachments, written.allPages), 0);
        ZipReader packed;
        EXPECT_TRUE(packed.load(g_Posudek.folders.exports + "/ZP_4711@2026_12.zip"));
        written.bankDocument = packed.read(0).value_or(QByteArray()).toStdString();
        return written;
    }

    std::optional<Program> program;
    std::optional<TileServer> maps;
    TestDesktop desktop;
};

} // namespace

TEST_F(WholeWay, EndsInTheSameReportOnTheNextDay)
{
    start();
    confirmFolders();
    start();
    readNotes();
    introduceAppraiser();

    beginValuation();
    valueOnlyTheHouse();
    fillHead();
    valueHouse();
    addComparable();
    addFiles();
    writeReport();
    const Outputs today = exportToBank();
    EXPECT_THAT(today.report, AllOf(HasSubstr("Květoslava Měřičková"), HasSubstr("Pohled z ulice")));
    EXPECT_THAT(today.report, AllOf(HasSubstr("3 150 000"), HasSubstr("6 000 000"), HasSubstr("4 320 000")));
    EXPECT_THAT(today.bankDocument, HasSubstr("<ObvyklaCenaStavajici>6000000.00<"));
    EXPECT_GT(today.reportPages, 5);
    EXPECT_EQ(today.allPages, today.reportPages + pagesOfPlan);
    end();

    start();
    openOnlyValuation(*program);
    const Outputs tomorrow = exportToBank();
    EXPECT_EQ(tomorrow.report, today.report);
    EXPECT_EQ(tomorrow.bankDocument, today.bankDocument);
    EXPECT_EQ(tomorrow.allPages, today.allPages);
    end();
}
