#include "views/server/installbanks.h"

#include "foundation/user.h"
#include "toolkit/frame/commandids.h"
#include "valuation/head.h"
#include "valuation/open/openvaluation.h"
#include "views/reports/settledvaluation.h"
#include "views/server/bankexportdialog.h"
#include "views/server/banksettings.h"
#include "views/server/sendfiodialog.h"
#include "views/shell/shell.h"

static void sendToBank(QWidget *parent)
{
    if (!settleValuation()) // both dialogs begin with a check of what is valued
        return;
    switch (g_Posudek.head->banka_ico) {
    case Banka_CS_Cfg::ICO: Export_CS_Dlg(parent).exec(); break;
    case Banka_FIO_Cfg::ICO: SendFIODlg(parent).exec(); break;
    default: user::tell("Pro tuto banku program odeslání nepodporuje.", "Odeslat bance");
    }
}

// A bank that only its name tells has the number 1. An opinion keeps the bank that it had as a valuation.
static bool isForBank()
{
    const PosudekHead &head = *g_Posudek.head;
    return head.banka_pro && head.banka_ico >= 2;
}

void installBanks(Shell &shell)
{
    QWidget *window = &shell.window();
    Commands &commands = shell.commands();
    commands.on(ID_UVOD_SETUP_BANK_CS, [window] { SetupBankCSDlg(window).exec(); });
    commands.on(ID_UVOD_SETUP_BANK_FIO, [window] { SetupBankFIODlg(window).exec(); });
    commands.on(
        ID_ZAVER_SEND_BANK, [window] { sendToBank(window); },
        shell.withValuation(isForBank, "Nejdříve vyberte banku (Ocenění - Základní informace, u druhu Ocenění)."));
}
