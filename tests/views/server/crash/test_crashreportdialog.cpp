#include "foundation/files.h"
#include "foundation/zip.h"
#include "support/controls.h"
#include "support/matchers.h"
#include "support/sftp_server.h"
#include "support/test_user.h"
#include "views/server/crashreportdialog.h"

#include <gmock/gmock.h>

#include <QPlainTextEdit>

using testing::ElementsAre;

namespace {

class CrashReportDialog : public testing::Test {
protected:
    CrashReportDialog() { EXPECT_TRUE(writeFileSafely(dump, "dump")); }
    ~CrashReportDialog() override { services() = {}; }

    // What the user is told after he has clicked a button.
    QStringList press(const ControlName &button)
    {
        MiniDumpDlg dialog({dump, place.filePath("gone.dmp")});
        EXPECT_EQ(
            control<QPlainTextEdit>(dialog, "Nalezeny následující záznamy o chybě a neočekávaném ukončení programu")
                ->toPlainText()
                .count(".dmp"),
            1);
        control<QPlainTextEdit>(dialog, "Komentář k chybě")->setPlainText("Při tisku posudku.");
        control<QAbstractButton>(dialog, button)->click();
        return std::exchange(user.heard, {});
    }

    QTemporaryDir place;
    const QString dump = place.filePath("MerixCORE.1234.dmp");
    TestUser user;
};

} // namespace

TEST_F(CrashReportDialog, DumpsGoWhenTheyAreSentOrDeleted)
{
    EXPECT_THAT(press("Odeslat záznamy k analýze"), ElementsAre(mentions("ProgramServer")));
    {
        const SftpServer server;
        services().programServer = server.settings;
        EXPECT_THAT(press("Odeslat záznamy k analýze"), ElementsAre(mentions("Selhalo SFTP odeslání (-2).")));
        EXPECT_TRUE(press("Prozatím neřešit").isEmpty() && FileExists(dump));
        EXPECT_EQ(control<QPlainTextEdit>(MiniDumpDlg({dump}), "Komentář k chybě")->toPlainText(),
                  "Při tisku posudku.");

        QDir(server.root.path()).mkdir("CRASHDUMP");
        EXPECT_THAT(press("Odeslat záznamy k analýze"), ElementsAre("Hlášení odesláno."));
        EXPECT_FALSE(FileExists(dump));
        ZipReader package;
        ASSERT_TRUE(package.load(
            server.root.filePath("CRASHDUMP/" + fileNames(server.root.filePath("CRASHDUMP"), "*").value(0))));
        ASSERT_THAT(package.names(), ElementsAre("MerixCORE.1234.dmp", "Message.txt", "Computer.txt"));
        EXPECT_EQ(QString(*package.read(1)), "Při tisku posudku.");
        EXPECT_EQ(control<QPlainTextEdit>(MiniDumpDlg({dump}), "Komentář k chybě")->toPlainText(), "");
    }
    ASSERT_TRUE(writeFileSafely(dump, "dump"));
    press("Neodesílat a vymazat záznamy o chybě");
    EXPECT_FALSE(FileExists(dump));
}
