#include "foundation/files.h"
#include "support/test_user.h"
#include "valuation/useridentity.h"
#include "views/server/banksettings.h"
#include "views/valuation/controls.h"

#include <gmock/gmock.h>

#include <QDir>
#include <QTemporaryDir>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

enum Control { Back = 2, Save = 1002, Enable = 2308, Identifier = 1097, NamesValuer = 2290, Surname = 1228 };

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
    EXPECT_FALSE(isShown(dialog, Identifier) || isShown(dialog, Surname));
    press(dialog, Enable);
    EXPECT_TRUE(isShown(dialog, Identifier) && !isShown(dialog, Surname));
    press(dialog, NamesValuer);
    type(dialog, Surname, "Malá");
    press(dialog, Save);
    EXPECT_THAT(user.heard, ElementsAre("Identifikátor odhadce u banky je povinný údaj."));
    EXPECT_FALSE(FileExists(g_BankyCfg.path) || g_BankyCfg.CS.enable);

    type(dialog, Identifier, "4711");
    press(dialog, Save);
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    const Banka_CS_Cfg saved = stored().CS;
    EXPECT_TRUE(saved.enable && g_BankyCfg.CS.enable);
    EXPECT_EQ(*saved.ID, "4711");
    EXPECT_EQ(*saved.Odhadce.prijmeni, "Malá");
    EXPECT_EQ(*saved.Odhadce.spolecnost, "Odhady s.r.o.");
    EXPECT_EQ(*saved.Odhadce.email, "odhady@example.org");

    g_UserIdentity.pravni_osoba = true;
    SetupBankCSDlg ofPerson;
    EXPECT_FALSE(control<QWidget>(ofPerson, NamesValuer)->isEnabled() || isShown(ofPerson, Surname));
}

TEST_F(BankSettings, AreLeftOnlyOnPurposeAndStayOpenWhenTheyCannotBeWritten)
{
    SetupBankFIODlg unchanged;
    press(unchanged, Back);
    EXPECT_THAT(user.heard, IsEmpty());

    SetupBankFIODlg dialog;
    dialog.show();
    press(dialog, Enable);
    QDir(place.path()).rmdir("CFG");
    press(dialog, Save);
    EXPECT_EQ(user.heard.size(), 1);
    press(dialog, Back);
    EXPECT_TRUE(dialog.isVisible());
    user.willAnswer({user::Answer::Yes});
    press(dialog, Back);
    EXPECT_FALSE(dialog.isVisible() || g_BankyCfg.FIO.enable);
}
