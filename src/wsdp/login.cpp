#include "wsdp/login.h"

#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/user.h"
#include "wsdp/purposes.h"

#include <QDir>
#include <QSettings>

#include <algorithm>

WsdpLogin g_WsdpLogin;

static constexpr const char *selectedSetting = "WSDP_Login_Selected";

static bool isValid(const WsdpAccountFile &file)
{
    return file.state == WsdpAccountFile::Valid;
}

int WsdpLogin::loadAccounts()
{
    for (int index = 0; index < slotCount; ++index) {
        const auto before = std::exchange(files[std::size_t(index)], WsdpAccountFile::load(index)).state;
        if (slot(index).state == WsdpAccountFile::Damaged && before != WsdpAccountFile::Damaged)
            user::warn(
                QString("Uložené přihlášení č. %1 je poškozené nebo změněné a nelze je použít. Zadejte jeho údaje "
                        "znovu.\r\n\r\n%2")
                    .arg(index + 1)
                    .arg(QDir::toNativeSeparators(slot(index).path)),
                wsdpCaption);
    }
    if (!hasStoredAccount()) {
        logOut();
        return 0;
    }
    const int last = QSettings().value(selectedSetting).toInt();
    if (last >= 0 && last < slotCount && isValid(slot(last)))
        return last;
    return int(std::ranges::find_if(files, isValid) - files.begin());
}

bool WsdpLogin::hasStoredAccount() const
{
    return std::ranges::any_of(files, isValid);
}

QString WsdpLogin::slotText(int index) const
{
    return QString::number(index + 1) + ":  " + slot(index).account.name();
}

void WsdpLogin::deleteAccount(int index)
{
    if (!isValid(slot(index))
        || !user::confirm("Vymazat přihlašovací údaje k WSDP ?\r\n\r\n " + slotText(index), "Katastr",
                          user::Icon::Warning))
        return;
    DeleteFileChecked(slot(index).path);
    loadAccounts();
    logOut();
}

bool WsdpLogin::logIn(int index, const QString &pin)
{
    logOut();
    const WsdpAccountFile &file = slot(index);
    const auto stored = isValid(file) ? file.password(pin) : std::nullopt;
    if (!stored) {
        doubted = file.hasPin ? Doubt::Pin : Doubt::Password;
        user::error(file.hasPin ? "Nesprávný PIN." : "Uložené přihlášení nelze použít.", wsdpCaption);
        return false;
    }
    return openSession(index, file.account, *stored);
}

bool WsdpLogin::logInAndStore(int index, WsdpAccount account, const QString &password, const QString &pin)
{
    logOut();
    account.user = account.user->simplified();
    // The office would count even this towards locking the account.
    if (account.user.isEmpty() || password.isEmpty()) {
        doubted = Doubt::Password;
        user::error("Zadejte uživatelské jméno a heslo.", wsdpCaption);
        return false;
    }
    if (!openSession(index, account, password))
        return false;
    WsdpAccountFile::store(index, account, password, pin);
    loadAccounts();
    return isLoggedIn();
}

bool WsdpLogin::openSession(int index, const WsdpAccount &account, const QString &secret)
{
    CUZK_WSDP client(account, secret);
    WsdpVerdict verdict{WsdpVerdict::NotSent};
    runAs(client, "Přihlášení k WSDP", [&verdict](CUZK_WSDP &office, Progress2 &) {
        verdict = office.call(WsdpRequest("ucet", "stavWS")).verdict;
        if (!verdict.failed())
            fetchWsdpPurposes(office);
        if (office.loginEnded())
            verdict = office.loginEnd();
        else if (office.stopped())
            verdict = {WsdpVerdict::NotSent};
    });
    verdict.tell();
    doubted = verdict.endsLogin() ? Doubt::Password : Doubt::None;
    if (verdict.failed())
        return false;
    present = account;
    password = secret;
    QSettings().setValue(selectedSetting, index);
    return true;
}

void WsdpLogin::logOut()
{
    present = {.kind = WsdpAccount::None};
    password.clear();
    toldNotices.clear();
}

bool WsdpLogin::run(const QString &title, const Calls &calls)
{
    if (!isLoggedIn()) {
        user::error("Nejste přihlášeni ke službám WSDP.", wsdpCaption);
        return false;
    }
    CUZK_WSDP client = context();
    runAs(client, title, calls);
    return true;
}

void WsdpLogin::runAs(CUZK_WSDP &client, const QString &title, const Calls &calls)
{
    runJob({.title = title, .abortButton = "Přerušit"}, [&](Progress2 &progress) {
        client.stop = &progress.abortRequest();
        calls(client, progress);
    });
    client.stop = nullptr;
    takeNoteOf(client);
}

WsdpAnswer WsdpLogin::ask(const QString &title, const WsdpRequest &request)
{
    WsdpAnswer answer;
    run(title, [&](CUZK_WSDP &client, Progress2 &) { answer = client.call(request); });
    answer.verdict.tell();
    return answer;
}

void WsdpLogin::takeNoteOf(const CUZK_WSDP &used)
{
    QStringList news;
    for (const WsdpMessage &notice : used.notices()) {
        const QString text = notice.FormatText();
        if (!toldNotices.contains(text))
            news += text;
        toldNotices += text;
    }
    if (used.loginEnded())
        logOut();
    if (!news.isEmpty())
        user::tell(news.join("\r\n\r\n"), wsdpCaption);
}
