// Reports (sestavy), as the office keeps them for an account, and its three operations on them.
//
// A report is made for nothing. The first fetch of a finished one is charged, any later one of the same id is free.
#pragma once

#include "wsdp/verdict.h"

#include <QDateTime>

#include <optional>

class CUZK_WSDP;
class WsdpAnswer;

struct WsdpReport {
    enum State { Unknown, Pending, Ready, Paid, Dead };

    quint64 id = 0;
    QString nazev;
    QDateTime datumPozadavku;
    QString format; // small letters, and nothing but letters
    QString stav;   // the state in the office's words
    State state = Unknown;
    std::optional<qint64> price; // in hellers; only a ready or paid one can have it
    quint64 parent = 0;          // what it was made along with, and is paid for by

    bool canBeFetched() const { return state == Paid || price.has_value(); }
    // What fetching it now would cost.
    qint64 due() const { return state == Paid ? 0 : price.value_or(0); }
};

// "1 250 Kč", "12.50 Kč"
QString hellersToText(qint64 hellers);

struct WsdpReports {
    WsdpVerdict verdict;
    std::vector<WsdpReport> reports;
    bool isWhole = false; // what was asked for and isn't among them, the account doesn't have
    // Of a fetch: the file, empty unless it came with the id that was asked for, and otherwise all that has come.
    QByteArray file, unreadable;

    // Null when it isn't among them.
    const WsdpReport *find(quint64 id) const;
};

// What an answer names, also that to an order.
WsdpReports readReports(const WsdpAnswer &answer);

// All reports of the account, or one. It never costs anything.
WsdpReports seznamSestav(CUZK_WSDP &client, quint64 id = 0);
// Spends money: only the purchase (purchase.h) calls it.
WsdpReports vratSestavu(CUZK_WSDP &client, quint64 id);
WsdpVerdict smazSestavu(CUZK_WSDP &client, quint64 id);
