// Who is logged in to the cadastre's web services, and the four accounts that the user has stored.
//
// It belongs to the user-interface thread. Its functions that call the office run as stoppable jobs and tell the user
// what went wrong, as do all others of this folder that take no CUZK_WSDP; a dialog only shows their results.
#pragma once

#include "wsdp/accountfile.h"
#include "wsdp/client.h"

#include <QSet>

#include <array>
#include <functional>

class Progress2;

class WsdpLogin {
public:
    static constexpr int slotCount = 4;

    // Reads the slots and returns the selected one: that of the last login, else the first valid one, else 0. One that
    // is found damaged is named to the user. It logs nobody in, and logs out only when no slot is valid.
    int loadAccounts();
    const WsdpAccountFile &slot(int index) const { return files.at(std::size_t(index)); }
    bool hasStoredAccount() const;
    // "2:  Kancelář"
    QString slotText(int index) const;
    // Asks, deletes the slot's file and logs out.
    void deleteAccount(int index);

    // Both ask the office once; when they fail, nobody is logged in. A wrong PIN sends nothing, and a new account is
    // stored only when the office accepts it.
    bool logIn(int index, const QString &pin);
    bool logInAndStore(int index, WsdpAccount account, const QString &password, const QString &pin);
    // What the last attempt failed for; nothing of the user's when only the connection did.
    enum class Doubt { None, Pin, Password };
    Doubt doubt() const { return doubted; }
    void logOut();

    bool isLoggedIn() const { return present.kind != WsdpAccount::None; }
    // Of the kind None while nobody is logged in.
    const WsdpAccount &account() const { return present; }

    // Runs calls of the logged-in account as a job. False, with a message, when there is none.
    using Calls = std::function<void(CUZK_WSDP &, Progress2 &)>;
    bool run(const QString &title, const Calls &calls);
    // One call as a job; the user is told what its verdict says.
    WsdpAnswer ask(const QString &title, const WsdpRequest &request);

    // For calls in the background: a context for them, and afterwards its consequences for the login.
    CUZK_WSDP context() const { return {present, password}; }
    void takeNoteOf(const CUZK_WSDP &used);

private:
    bool openSession(int index, const WsdpAccount &account, const QString &secret);
    void runAs(CUZK_WSDP &client, const QString &title, const Calls &calls);

    std::array<WsdpAccountFile, slotCount> files;
    WsdpAccount present{.kind = WsdpAccount::None};
    QString password;
    Doubt doubted = Doubt::None;
    QSet<QString> toldNotices;
};

extern WsdpLogin g_WsdpLogin;

inline int LoadWsdpAccounts()
{
    return g_WsdpLogin.loadAccounts();
}
