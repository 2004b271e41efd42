#include "views/wsdp/logindialog.h"

#include "foundation/user.h"
#include "toolkit/forms/repeatguard.h"
#include "wsdp/login.h"

#include <QLineEdit>

static QString slotCaption(int slot)
{
    constexpr int longest = 40;
    const WsdpAccountFile &file = g_WsdpLogin.slot(slot);
    if (file.state != WsdpAccountFile::Valid)
        return QString("%1:  (%2)").arg(slot + 1).arg(file.state == WsdpAccountFile::Empty ? "volné" : "poškozené");
    return g_WsdpLogin.slotText(slot).left(longest) + (file.account.isTrial() ? " - na zkoušku" : "");
}

WSDP_LoginDlg::WSDP_LoginDlg(QWidget *parent)
    : MyDialog(parent)
    , slot(LoadWsdpAccounts())
{
    setWindowTitle("Přihlásit uživatele");
    form.group("Uložená přihlášení");
    for (int index = 0; index < WsdpLogin::slotCount; ++index)
        form.radio(FirstSlot + index, slotCaption(index), &slot, index);

    form.group("Účet dálkového přístupu do katastru (WSDP)");
    form.edit(Description, "Popis", &account.description).columns(32).fill().prompt("nepovinný");
    form.edit(User, "Uživatel", &account.user).fill().needed();
    form.edit(Password, "Heslo", &password).fill();
    form.edit(Pin, "PIN", &pin)
        .columns(16)
        .info(
            "PIN chrání uložené heslo\r\n\r\nJe nepovinný a volíte si jej sami, když zadáváte heslo. Program se na něj "
            "pak ptá při každém přihlášení.\r\n\r\nZapomenete-li jej, zadejte znovu heslo.");
    for (const int secret : {Password, Pin})
        form[secret].widget<QLineEdit>()->setEchoMode(QLineEdit::Password);
    form.check(Trial, "Prostředí na zkoušku (zdarma, jen zkušební data)", &trial);
    form.check(Free, "Bezúplatný účet (orgán veřejné moci)", &free);

    okButton(LogIn, "Přihlásit", "network-connect", [this] { logIn(); });
    cancelButton(2, "Zpět");
    // Three refusals in a row lock the account.
    ignoreRepeats(*this);
    setSavesNothing();
    showSlot();
    if (usesStored())
        form[g_WsdpLogin.slot(slot).hasPin ? Pin : LogIn].setFocus();
    else
        form[User].setFocus();
}

void WSDP_LoginDlg::showSlot()
{
    const WsdpAccountFile &file = g_WsdpLogin.slot(slot);
    account = file.state == WsdpAccountFile::Valid ? file.account : WsdpAccount();
    trial = account.isTrial();
    free = account.isFree();
    password.clear();
    pin.clear();
    form.DataToControls();
}

void WSDP_LoginDlg::OnDataChanged(int id)
{
    if (id >= FirstSlot && id < FirstSlot + WsdpLogin::slotCount)
        showSlot();
    if (!usesStored()) {
        form[Password].needed();
        form[Pin].prompt("nepovinný").setEnabled(true);
        return;
    }
    const bool hasPin = g_WsdpLogin.slot(slot).hasPin;
    form[Password].prompt("uložené");
    (hasPin ? form[Pin].needed() : form[Pin].prompt("bez PINu")).setEnabled(hasPin);
}

WsdpAccount WSDP_LoginDlg::typedAccount() const
{
    return {account.description, account.user, WsdpAccount::kindOf(trial, free)};
}

// Any change needs the password again: the stored one must not go to another user or service.
bool WSDP_LoginDlg::usesStored() const
{
    const WsdpAccountFile &file = g_WsdpLogin.slot(slot);
    const WsdpAccount typed = typedAccount();
    return slot != outdated && file.state == WsdpAccountFile::Valid && password.isEmpty()
           && typed.kind == file.account.kind && *typed.user == *file.account.user
           && *typed.description == *file.account.description;
}

bool WSDP_LoginDlg::mayReplaceStored() const
{
    const WsdpAccountFile &file = g_WsdpLogin.slot(slot);
    const bool isAnother = file.state == WsdpAccountFile::Valid && !password.isEmpty()
                           && (account.user->simplified() != *file.account.user || trial != file.account.isTrial());
    return !isAnother
           || user::confirmCautiously("Nahradit uložené přihlášení ?\r\n\r\n " + g_WsdpLogin.slotText(slot),
                                      wsdpCaption);
}

void WSDP_LoginDlg::logIn()
{
    const bool isStored = usesStored();
    if (!mayReplaceStored())
        return;
    if (isStored ? g_WsdpLogin.logIn(slot, pin) : g_WsdpLogin.logInAndStore(slot, typedAccount(), password, pin))
        return accept();
    if (account.user->trimmed().isEmpty())
        return form[User].setFocus();
    const WsdpLogin::Doubt doubt = g_WsdpLogin.doubt();
    if (doubt == WsdpLogin::Doubt::None)
        return;
    // The office has another one by now, and sending it again would lock the account.
    if (isStored && doubt == WsdpLogin::Doubt::Password)
        outdated = slot;
    FormItem &doubtful = form[doubt == WsdpLogin::Doubt::Pin ? Pin : Password];
    doubtful.enterText({});
    OnDataChanged(Password);
    doubtful.setFocus();
}
