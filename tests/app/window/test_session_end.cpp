// The end of the session finds an appraiser in the midst of his work.
#include "app/window/program_fixture.h"
#include "app/window/sessionend.h"
#include "toolkit/forms/messagebox.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"
#include "views/shell/unattendedend.h"
#include "views/valuation/headview.h"

#include <csignal>

class EndOfSession : public ProgramFixture {
protected:
    EndOfSession() { chooseFolders(); }
    ~EndOfSession() override { endsUnattended = false; }
};

TEST_F(EndOfSession, SavesAndClosesWithoutAnAnswer)
{
    Program program;
    const SessionEnd sessionEnd(program.frame());
    startWithNewValuation(program);
    const PosudekBase identity = *g_Posudek.head;
    const QString lock = g_Posudek.folders.root + "/lock.txt";
    type(*program.frame().documents().find(View_PosudekHead::kind), "Název", "Napsáno před koncem");
    ASSERT_TRUE(QFile::exists(lock));

    installMessageBox();
    QTimer::singleShot(0, [] { std::raise(SIGTERM); });
    EXPECT_FALSE(user::confirm("Otázka, na kterou nikdo neodpoví ?"));
    for (int tries = 0; program.frame().isVisible() && tries < 500; ++tries)
        QTest::qWait(10);
    EXPECT_FALSE(program.frame().isVisible() || g_Posudek.isOpen());
    EXPECT_FALSE(QFile::exists(lock));
    ASSERT_TRUE(g_Posudek.Open(identity, "OCENENI"));
    EXPECT_EQ(g_Posudek.head->Nazev_dlouhy, "Napsáno před koncem");
    g_Posudek.Close();
}
