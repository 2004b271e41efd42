// What the program remembers of a report, since the office's list doesn't tell what one is about. Each is the file
// _SESTAVY/<report id>, which outlives a crash. It is deleted two days after its last change, unless something is still
// to be done with its report.
#pragma once

#include "wsdp/account.h"
#include "wsdp/storage.h"

#include <optional>

struct WsdpOrderRecord {
    static constexpr const char *element = "WSDP_Sestava";
    static std::span<const Field> fields();

    quint64 id = 0; // the report's
    WsdpStorage storage;

    QString user;   // of the account
    QString person; // at the computer: colleagues may share both the account and the KN folder
    WsdpSubject subject;
    DateDMY orderedOn;
    bool isRepeat = false;   // ordered although there was one, on the user's wish
    bool failed = false;     // at the office, so there is nothing to be had
    quint64 partner = 0;     // a sheet's PDF, or that PDF's sheet
    bool fetchBegun = false; // it may be paid for, whatever came of it
    WsdpKind savedAs = WsdpKind::Other;
    QString savedName;       // in the folder of that kind
    bool isUnsorted = false; // the saved file hasn't come to its place yet

    // A new one of the person at this computer.
    static WsdpOrderRecord begin(const WsdpAccount &account, quint64 id, const WsdpSubject &subject = {});
    // Nothing when there is no readable one.
    static std::optional<WsdpOrderRecord> load(WsdpStorage storage, quint64 id);
    static std::vector<WsdpOrderRecord> loadAll(WsdpStorage storage);

    // False after telling the user that it can't be written.
    bool save() const;
    void saveQuietly() const; // where nothing depends on it
    void remove() const;

    // Whether the person at this computer made it with that account.
    bool isOwn(const WsdpAccount &account) const;
    // Empty unless the report's file was saved and is still there.
    QString savedPath() const;
    // It may be paid for, and no file has ever been saved.
    bool isBegunButUnsaved() const { return fetchBegun && savedName.isEmpty(); }
    // Whether one of another day tells something else.
    bool changes() const { return subject.kind != WsdpKind::Deed && subject.kind != WsdpKind::Prices; }
    // Whether both reports tell the same: of the same thing, and of the same day unless it never changes.
    bool isSameIssue(const WsdpOrderRecord &other) const;
};

// Deletes the files without an extension that are at least two days old, but no record of a report that is begun to be
// bought or isn't sorted yet.
void DeleteOldSestavyFiles(const QString &folder);
// The same for the records of both services, and for files that also lie where they were before they were sorted; at the
// program's start.
void purgeWsdpOrderRecords();
