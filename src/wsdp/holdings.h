// What the office that shares a KN folder has already: the order records of all its people, and the deeds and prices
// that lie there. It is looked up before each order and each fetch, so that nobody pays for what another one has.
#pragma once

#include "wsdp/orderrecord.h"

#include <map>
#include <set>

class CUZK_WSDP;
struct WsdpReports;

class WsdpHoldings {
public:
    explicit WsdpHoldings(const WsdpAccount &account);

    // Reads what others have written meanwhile.
    void refresh();
    // Lists the account's reports. When the office doesn't name all, those that are ordered and not saved are asked for
    // one by one. What the list tells is taken over: a report that has failed counts for nothing, and one that was begun
    // to be bought and is gone needs no record.
    WsdpReports listReports(CUZK_WSDP &client);

    // Null when there is no readable one.
    const WsdpOrderRecord *find(quint64 report) const;
    // Why an order would buy something again, as it is told to people; each reason by itself.
    QStringList whyNotOrder(const WsdpSubject &subject) const;
    // The report that nobody should pay a second time for: somebody has it or has ordered it sooner, or the user has
    // ordered it anew. An extract of another day is another one.
    std::optional<WsdpOrderRecord> otherOf(const WsdpOrderRecord &report) const;
    // Whether a colleague is just fetching what may be the same sheet: found by a parcel it is known by its id, otherwise
    // by its number, and only the file tells both. Of two who fetch, the later one waits.
    bool mayBeArriving(const WsdpOrderRecord &report) const;
    // Who has that report, or how far he has come, as it is told to people.
    QString stateOf(const WsdpOrderRecord &record) const;
    // Today's report of the sheet, which only lacks its PDF; null when there is none.
    const WsdpOrderRecord *sheetWithoutPdf(const WsdpSubject &sheet) const;

private:
    struct Entry {
        QDateTime written;
        qint64 size = 0;
        std::optional<WsdpOrderRecord> record;
    };
    struct SavedFile {
        WsdpSubject subject;
        QString name;
    };
    // Which must be younger than the last refresh. These are no longer at the office.
    void compareWith(const WsdpReports &listed, const std::set<quint64> &gone);
    bool isForgotten(const WsdpOrderRecord &record) const;
    QString fileOf(const WsdpSubject &subject) const;
    const std::vector<SavedFile> &filesOf(WsdpKind kind) const;

    const WsdpAccount account;
    const WsdpStorage storage{account.isTrial()};
    std::map<quint64, Entry> entries;
    mutable std::map<WsdpKind, std::vector<SavedFile>> files; // as they were first needed
};
