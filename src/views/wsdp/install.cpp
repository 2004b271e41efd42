#include "views/wsdp/install.h"

#include "foundation/user.h"
#include "platform/webpage.h"
#include "toolkit/frame/commandids.h"
#include "views/shell/shell.h"
#include "views/valuation/headview.h"
#include "views/wsdp/boughtfiles.h"
#include "views/wsdp/deedorderdialog.h"
#include "views/wsdp/logindialog.h"
#include "views/wsdp/overvieworderdialog.h"
#include "views/wsdp/priceorderdialog.h"
#include "views/wsdp/propertysearches.h"
#include "views/wsdp/reportsdialog.h"
#include "views/wsdp/sheetorderdialog.h"
#include "wsdp/links.h"
#include "wsdp/login.h"

#include <QMenu>

// ---- accounts

static void logIn(Shell &shell)
{
    if (WSDP_LoginDlg(&shell.window()).exec() != QDialog::Accepted)
        g_WsdpLogin.logOut();
    LoadWsdpAccounts();
    // A login brings the purposes that the head offers.
    shell.documents().refresh(shell.documents().find(View_PosudekHead::kind));
}

static void fillAccountMenu(QMenu &menu)
{
    for (int slot = 0; slot < WsdpLogin::slotCount; ++slot)
        if (g_WsdpLogin.slot(slot).state == WsdpAccountFile::Valid)
            menu.addAction(look::icon("list-remove-user"), g_WsdpLogin.slotText(slot).replace('&', "&&"),
                           [slot] { g_WsdpLogin.deleteAccount(slot); });
}

static void addAccountCommands(Shell &shell)
{
    Commands &commands = shell.commands();
    commands.on(
        ID_WSDP_LOGIN, [&shell] { logIn(shell); },
        enabledWhen([] { return !g_WsdpLogin.isLoggedIn(); }, "Už jste přihlášeni."));
    commands.on(
        ID_WSDP_LOGOUT, [] { g_WsdpLogin.logOut(); },
        [](CommandState &state) {
            state.enabled = g_WsdpLogin.isLoggedIn();
            state.tip = state.enabled ? g_WsdpLogin.account().FormatText() : QString();
            state.whyNot = "Nejste přihlášeni.";
        });
    commands.onMenu(ID_WSDP_DEL_LOGIN, fillAccountMenu,
                    enabledWhen([] { return g_WsdpLogin.hasStoredAccount(); }, "Žádné přihlášení není uložené."));
}

// ---- a search leads to an order, an order to the reports

static void showReports(Shell &shell)
{
    WSDP_SestavyDlg(takeBoughtFiles, &shell.window()).exec();
}

static void showOrder(Shell &shell, WsdpOrderDialog &dialog)
{
    while (dialog.exec() == QDialog::Accepted) {
        showReports(shell);
        // What the office hasn't accepted must not be forgotten over what it has.
        if (!dialog.hasItems() || !g_WsdpLogin.isLoggedIn())
            return;
    }
}

template <class Dialog> static void order(Shell &shell)
{
    Dialog dialog(&shell.window());
    showOrder(shell, dialog);
}

template <class Dialog> static void search(Shell &shell)
{
    Dialog dialog(&shell.window());
    if (dialog.exec() != QDialog::Accepted)
        return;
    WSDP_LVDlg sheets(&shell.window());
    sheets.takeTermsOf(dialog);
    showOrder(shell, sheets);
}

static void explainBuildingRights(Shell &)
{
    user::show({.text = "Právo stavby se stavbou (s čp/če) součástí práva - přes Vyhledat stavbu.\r\n\r\n"
                        "Právo stavby bez stavby (nebo se stavbou bez čp/če) - přes Vyhledat parcelu",
                .caption = "Právo stavby",
                .heading = "Vyhledat právo stavby"});
}

static void addServiceCommands(Shell &shell)
{
    static constexpr std::pair<CommandId, void (*)(Shell &)> services[] = {
        {ID_WSDP_FIND_PARCELA, search<WSDP_ParcelyDlg>},
        {ID_WSDP_FIND_STAVBA, search<WSDP_StavbyDlg>},
        {ID_WSDP_FIND_JEDNOTKA, search<WSDP_JednotkyDlg>},
        {ID_WSDP_FIND_PS, explainBuildingRights},
        {ID_WSDP_LV, order<WSDP_LVDlg>},
        {ID_WSDP_PV, order<WSDP_PrehledDlg>},
        {ID_WDSP_CENY, order<WSDP_CenyDlg>},
        {ID_WDSP_LIST, order<WSDP_ListinyDlg>},
        {ID_WSDP_SESTAVY, showReports},
    };
    const CommandUpdate whileLoggedIn =
        enabledWhen([] { return g_WsdpLogin.isLoggedIn(); }, "Nejdříve se přihlaste ke službám WSDP.");
    for (const auto &[command, open] : services)
        shell.commands().on(command, std::bind_front(open, std::ref(shell)), whileLoggedIn);
}

static void addLinks(Commands &commands)
{
    static constexpr std::pair<CommandId, WsdpLink> links[] = {
        {ID_WSDP_WEB_NAHLIZENI, WsdpLink::Viewer},
        {ID_WSDP_WEB_UCTY, WsdpLink::Accounts},
        {ID_WSDP_WEB_ODSTAVKY, WsdpLink::Outages},
        {ID_WSDP_WEB_NAVOD, WsdpLink::Guide},
    };
    for (const auto &[command, link] : links)
        commands.on(
            command, [link = link] { platform::openWebPage(wsdpLink(link)); },
            enabledWhen([link = link] { return !wsdpLink(link).isEmpty(); },
                        "Adresa není nastavena. Patří do souboru Config_Services.xml ve společném adresáři CFG."));
}

void installWsdp(Shell &shell)
{
    // Once the window is there, since a damaged account is told.
    shell.steps.starting.add(250, "accounts", LoadWsdpAccounts);
    shell.steps.startingWork.add(50, "order records", purgeWsdpOrderRecords);
    addAccountCommands(shell);
    addServiceCommands(shell);
    addLinks(shell.commands());
}
