#include "foundation/files.h"
#include "foundation/zip.h"
#include "support/matchers.h"
#include "support/sftp_server.h"
#include "support/test_user.h"
#include "views/server/crashreportdialog.h"
#include "views/valuation/controls.h"

#include <gmock/gmock.h>

#include <QPlainTextEdit>

using testing::ElementsAre;

namespace {

enum Control { Dumps = 1016, Comment = 1017, Send = 1319, Delete = 1320, Later = 1321 };

class CrashReportDialog : public testing::Test {
protected:
    CrashReportDialog() { EXPECT_TRUE(writeFileSafely(dump, "dump")); }
    ~CrashReportDialog() override { services() = {}; }

    // What the user is told after he has clicked a button.
    QStringList press(int button)
    {
        MiniDumpDlg dialog({dump, place.filePath("gone.dmp")});
        EXPECT_EQ(control<QPlainTextEdit>(dialog, Dumps)->toPlainText().count(".dmp"), 1);
        control<QPlainTextEdit>(dialog, Comment)->setPlainText("Při tisku posudku.");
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
    EXPECT_THAT(press(Send), ElementsAre(mentions("ProgramServer")));
    {
        const SftpServer server;
        services().programServer = server.settings;
        EXPECT_THAT(press(Send), ElementsAre(mentions("Selhalo SFTP odeslání (-2).")));
        EXPECT_TRUE(press(Later).isEmpty() && FileExists(dump));
        EXPECT_EQ(control<QPlainTextEdit>(MiniDumpDlg({dump}), Comment)->toPlainText(), "Při tisku posudku.");

        QDir(server.root.path()).mkdir("CRASHDUMP");
        EXPECT_THAT(press(Send), ElementsAre("Hlášení odesláno."));
        EXPECT_FALSE(FileExists(dump));
        ZipReader package;
        ASSERT_TRUE(package.load(
            server.root.filePath("CRASHDUMP/" + fileNames(server.root.filePath("CRASHDUMP"), "*").value(0))));
        ASSERT_THAT(package.names(), ElementsAre("MerixCORE.1234.dmp", "Message.txt", "Computer.txt"));
        EXPECT_EQ(QString(*package.read(1)), "Při tisku posudku.");
        EXPECT_EQ(control<QPlainTextEdit>(MiniDumpDlg({dump}), Comment)->toPlainText(), "");
    }
    ASSERT_TRUE(writeFileSafely(dump, "dump"));
    press(Delete);
    EXPECT_FALSE(FileExists(dump));
}
