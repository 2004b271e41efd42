#include "toolkit/frame/commandids.h"
#include "views/wsdp/logindialog.h"
#include "views/wsdp/wsdp_windows.h"

using Login = WSDP_LoginDlg;

TEST_F(WsdpWindows, AnAccountIsStoredOnceAcceptedAndOpenedByItsPin)
{
    EXPECT_FALSE(isEnabled(ID_WSDP_LV) || isEnabled(ID_WSDP_LOGOUT) || isEnabled(ID_WSDP_DEL_LOGIN));
    EXPECT_TRUE(isEnabled(ID_WSDP_WEB_UCTY) && !isEnabled(ID_WSDP_WEB_NAVOD));
    open<Login>(ID_WSDP_LOGIN, [this](Login &dialog) {
        press(dialog, "2: (volné)");
        type(dialog, "Popis", "Novák & syn");
        type(dialog, "Uživatel", "kancelar");
        type(dialog, "PIN", "1234");
        enter(dialog, "Heslo", "omyl");
        // The wrong one isn't sent again: three of them lock the account.
        press(dialog, "Přihlásit");
        EXPECT_THAT(office.calls(), SizeIs(1));
        EXPECT_FALSE(g_WsdpLogin.hasStoredAccount());
        // What was entered isn't to blame for a lost connection.
        office.refuse("stavWS", {.lost = true});
        enter(dialog, "Heslo", WsdpServer::password);
        EXPECT_FALSE(g_WsdpLogin.isLoggedIn());
        press(dialog, "Přihlásit");
    });
    EXPECT_TRUE(isEnabled(ID_WSDP_LV) && !isEnabled(ID_WSDP_LOGIN));

    commands.run(ID_WSDP_LOGOUT);
    const std::size_t calls = office.calls().size();
    open<Login>(ID_WSDP_LOGIN, [&](Login &dialog) {
        enter(dialog, "PIN", "4321");
        // The stored password doesn't go to the other service.
        press(dialog, "Prostředí na zkoušku (zdarma, jen zkušební data)");
        enter(dialog, "PIN", "1234");
        EXPECT_EQ(office.calls().size(), calls);
        press(dialog, "Prostředí na zkoušku (zdarma, jen zkušební data)");
        enter(dialog, "PIN", "1234");
    });
    EXPECT_TRUE(g_WsdpLogin.isLoggedIn());

    QMenu menu;
    commands.find(ID_WSDP_DEL_LOGIN)->fill(menu);
    ASSERT_THAT(menu.actions(), SizeIs(1));
    EXPECT_EQ(menu.actions()[0]->text(), "2:  Novák && syn");
    person.willAnswer({Yes});
    menu.actions()[0]->trigger();
    EXPECT_FALSE(isEnabled(ID_WSDP_LV) || isEnabled(ID_WSDP_DEL_LOGIN));
}

TEST_F(WsdpWindows, AStoredPasswordThatTheOfficeRefusesIsNotSentAgain)
{
    ASSERT_TRUE(g_WsdpLogin.logInAndStore(0, {.user = "kancelar"}, WsdpServer::password, "1234"));
    g_WsdpLogin.logOut();
    const std::size_t calls = office.calls().size();
    open<Login>(ID_WSDP_LOGIN, [&](Login &dialog) {
        office.refuse("stavWS", WsdpServer::fault("wsse:FailedAuthentication"));
        enter(dialog, "PIN", "1234");
        press(dialog, "Přihlásit");
        EXPECT_EQ(office.calls().size(), calls + 1);
        enter(dialog, "Heslo", WsdpServer::password); // the new one, for which the PIN stays
    });
    EXPECT_TRUE(g_WsdpLogin.isLoggedIn());
    EXPECT_TRUE(g_WsdpLogin.logIn(0, "1234"));
}

TEST_F(WsdpWindows, TheStartKnowsTheAccountsAndAnotherUserReplacesOneOnlyAfterAQuestion)
{
    logIn();
    g_WsdpLogin = {};
    shell.steps.starting.run();
    EXPECT_TRUE(isEnabled(ID_WSDP_DEL_LOGIN));
    open<Login>(ID_WSDP_LOGIN, [](Login &dialog) {
        type(dialog, "Uživatel", "kolega");
        enter(dialog, "Heslo", WsdpServer::password);
    });
    EXPECT_THAT(person.heard, ElementsAre(Says("Nahradit")));
    EXPECT_EQ(*g_WsdpLogin.slot(0).account.user, "kancelar");
    EXPECT_FALSE(g_WsdpLogin.isLoggedIn());
}
