// The way of a valuation through the real windows, from an empty computer to the report that is signed, its PDF and the
// bank's archive; and the same report once more on the next day.
#include "app/views/setupdialog.h"
#include "app/window/program_fixture.h"
#include "chapters/attachments.h"
#include "documents/pdf/pdf.h"
#include "documents/word/worddocument.h"
#include "foundation/zip.h"
#include "reports/whole/reportwriter.h"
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
        inNextDialog<SetupDlg>([](SetupDlg &dialog) { press(dialog, "Uložit změny"); });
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
            type(dialog, "Zpracovatel ocenění: Jméno", "Květoslava");
            type(dialog, "Zpracovatel ocenění: Příjmení", "Měřičková");
            press(dialog, "fyzická osoba");
            press(dialog, "Uložit");
        });
        run(ID_UVOD_SETUP_ZPRACOVATEL);
        inNextDialog<SetupBankCSDlg>([](SetupBankCSDlg &dialog) {
            press(dialog, "Povolit ocenění pro Českou spořitelnu");
            type(dialog, "Identifikátor odhadce u banky", "4711");
            press(dialog, "Uložit");
        });
        run(ID_UVOD_SETUP_BANK_CS);
    }
    void beginValuation()
    {
        inNextDialog<PosudekNewDlg>([](PosudekNewDlg &dialog) {
            type(dialog, "Číslo", "12");
            type(dialog, "Název", "Dům");
            press(dialog, "Vytvořit ocenění");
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
        type(head, "Název", "Rodinný dům ve Větrném Jeníkově");
        type(head, "Zpracováno ke dni", "15.9.2026");
        type(head, "Vypracováno dne", "22.9.2026");
        type(head, "Objednatel: Příjmení", "Jeřábek");
        press(head, "Ocenění pro banku");
        inNextMenu("Česká spořitelna");
        press(head, "Vybrat banku");
    }
    void valueHouse()
    {
        choose(open(ID_POSUDEK_METODIKA), "Výsledek - závěr", "Obvyklá cena");
        switchOn("d.karta");
        clickProperty("č.p.");
        choose(openTab(TabId::Energy), "PENB je k dispozici", "Ne");
        type(openTab(TabId::Condition), "Opotřebení odhadem %", "25");

        CardTab &space = openTab(TabId::EnclosedSpace);
        type(space, "Počet NP", "2");
        type(space, "Obestavěný prostor celkem [m3]", "600");
        type(space, "Cena [/m3]", "7000,-");
        EXPECT_EQ(shown(space, "Věcná hodnota celkem: před zaokrouhlením"), "3 150 000");

        CardTab &areas = openTab(TabId::Areas);
        press(areas, "Přidat řádek");
        typeInCell(grid(areas, "Výměry"), 0, "Výměra (výpočet)", "12*10");

        CardTab &income = openTab(TabId::Income);
        press(income, "Přidat řádek - nepronajaté");
        typeInCell(grid(income, "Nepronajaté plochy"), 0, "Výměra", "120");
        typeInCell(grid(income, "Obvyklé ceny pro nepronajaté plochy"), 0, "Kč/m2/měsíc", "150");
        type(income, "Kapitalizační míra [%]", "5");
        EXPECT_EQ(shown(income, "Výnosová hodnota: před zaokrouhlením"), "4 320 000");
    }
    void addComparable()
    {
        QWidget &offers = open(ID_SROVN_REALITY);
        press(offers, "Přidat ručně");
        type(offers, "Název", "Dům v sousední obci");
        type(offers, "Výměra", "100");
        type(offers, "Cena", "5000000");
        ASSERT_TRUE(takeOverInput());
        settle();
    }
    void addFiles()
    {
        clickProperty("č.p.");
        QWidget &photos = open(ID_NEM_FOTO);
        chooseInNextDialog("dum.jpg", QFileInfo(photoFile(place.path() + "/camera/dum.jpg", {400, 300})).path());
        press(photos, "Vložit ze souboru");
        type(photos, "Popis fotografie 1", "Pohled z ulice");

        QWidget &sources = open(ID_NEM_PODKLADY);
        chooseInNextDialog("plan.pdf", QFileInfo(pdfFile(place.path() + "/camera/plan.pdf", pagesOfPlan)).path());
        clickCell(grid(sources, "Další podklady"), 0, "S");
    }

    // The two commands, each of which opens what it has written.
    void writeReport()
    {
        inNextDialog<NemPrehledExportDlg>([](NemPrehledExportDlg &dialog) { press(dialog, "Vypsat do Wordu"); });
        run(ID_POSUDEK_WORD);
        run(ID_POSUDEK_PDF);
        EXPECT_THAT(desktop.opened, ElementsAre(reportPath(g_Posudek), GetReportPdfNames(g_Posudek).withAttachments));
    }
    // Which writes the report and its PDF anew.
    Outputs exportToBank()
    {
        inNextDialog<Export_CS_Dlg>([](Export_CS_Dlg &dialog) {
            choose(dialog, "Předmět ocenění", "Rodinný dům bez nebytových prostor");
            press(dialog, "Exportovat data");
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
