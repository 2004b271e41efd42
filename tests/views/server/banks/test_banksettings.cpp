#include "foundation/files.h"
#include "support/controls.h"
#include "support/test_user.h"
#include "valuation/useridentity.h"
#include "views/server/banksettings.h"

#include <gmock/gmock.h>

#include <QDir>
#include <QTemporaryDir>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class BankSettings : public testing::Test {
protected:
    BankSettings()
    {
        g_BankyCfg.path = place.filePath("CFG/Config_Banky.xml");
        QDir(place.path()).mkdir("CFG");
    }
    ~BankSettings() override
    {
        g_BankyCfg = {};
        g_UserIdentity = {};
    }

    static Banky_Cfg stored()
    {
        Banky_Cfg settings;
        loadOwnFile(settings, g_BankyCfg.path);
        return settings;
    }

    QTemporaryDir place;
    TestUser user;
};

} // namespace

TEST_F(BankSettings, AFirmNamesItsValuerAndTheBankItsIdentifier)
{
    g_UserIdentity.spolecnost = "Odhady s.r.o.";
    g_UserIdentity.email = "odhady@example.org";
    SetupBankCSDlg dialog;
    EXPECT_FALSE(isShown(dialog, "Identifikátor odhadce u banky") || isShown(dialog, "Příjmení"));
    press(dialog, "Povolit ocenění pro Českou spořitelnu");
    EXPECT_TRUE(isShown(dialog, "Identifikátor odhadce u banky") && !isShown(dialog, "Příjmení"));
    press(dialog, "Zadat odhadce (konkrétní fyzickou osobu)");
    type(dialog, "Příjmení", "Malá");
    press(dialog, "Uložit");
    EXPECT_THAT(user.heard, ElementsAre("Identifikátor odhadce u banky je povinný údaj."));
    EXPECT_FALSE(FileExists(g_BankyCfg.path) || g_BankyCfg.CS.enable);

    type(dialog, "Identifikátor odhadce u banky", "4711");
    press(dialog, "Uložit");
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    const Banka_CS_Cfg saved = stored().CS;
    EXPECT_TRUE(saved.enable && g_BankyCfg.CS.enable);
    EXPECT_EQ(*saved.ID, "4711");
    EXPECT_EQ(*saved.Odhadce.prijmeni, "Malá");
    EXPECT_EQ(*saved.Odhadce.spolecnost, "Odhady s.r.o.");
    EXPECT_EQ(*saved.Odhadce.email, "odhady@example.org");

    g_UserIdentity.pravni_osoba = true;
    SetupBankCSDlg ofPerson;
    EXPECT_FALSE(isEnabled(ofPerson, "Zadat odhadce (konkrétní fyzickou osobu)") || isShown(ofPerson, "Příjmení"));
}

TEST_F(BankSettings, AreLeftOnlyOnPurposeAndStayOpenWhenTheyCannotBeWritten)
{
    SetupBankFIODlg unchanged;
    press(unchanged, "Zpět");
    EXPECT_THAT(user.heard, IsEmpty());

    SetupBankFIODlg dialog;
    dialog.show();
    press(dialog, "Povolit ocenění pro FIO banku");
    QDir(place.path()).rmdir("CFG");
    press(dialog, "Uložit");
    EXPECT_EQ(user.heard.size(), 1);
    press(dialog, "Zpět");
    EXPECT_TRUE(dialog.isVisible());
    user.willAnswer({user::Answer::Yes});
    press(dialog, "Zpět");
    EXPECT_FALSE(dialog.isVisible() || g_BankyCfg.FIO.enable);
}
