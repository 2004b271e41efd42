// Who works on a valuation: whoever's name its lock file holds. Anybody may unlock it and go on with it elsewhere, so
// this program looks before each write. If nothing newer lies there, it locks the valuation again; otherwise it writes
// nothing any more.
#pragma once

#include "foundation/heldfolder.h"
#include "platform/listing.h"

#include <QDateTime>
#include <QHash>
#include <QObject>

#include <future>
#include <mutex>

class ValuationLock {
public:
    // Takes the valuation in that folder, whoever had it. The UI thread is told once if it is lost.
    ValuationLock(const QString &root, std::function<void()> onLost);
    // Gives it back, unless somebody else has it by now.
    ~ValuationLock();

    // It looks up what lies there while the valuation is loaded; this waits for the rest.
    void finishLookingUp() const { found.wait(); }

    // Whether somebody else has taken the valuation and written into it, or moved it. It stays so.
    bool isLost();
    // By whom, as far as that is known: "DOMA\novak".
    QString newHolder();

private:
    using Stamps = QHash<QString, platform::Stamp>; // by the files' names below the folder

    WriteRefusal refusal(const QString &name);
    QByteArray contentOf(const QString &name) const;
    void noteWritten(const QString &name);
    QString write();
    using StampOf = platform::Stamp(const QString &file);
    Stamps present(StampOf stampOf) const;
    void lookUp(const QString &subfolder, StampOf stampOf, Stamps &stamps) const;
    bool isOurs() const;
    bool hasNewer();
    bool isMoved() const;
    bool findLoss();

    const QString root, path;
    const std::function<void()> onLost;
    QObject receiver;           // of the news for the UI thread
    std::recursive_mutex mutex; // not Qt's, into which the thread sanitizer can't see
    QDateTime lockTime;         // of the lock file that this program wrote
    // The valuation's data as this program found them, which takes a while to look up.
    std::shared_future<Stamps> found;
    // What it wrote since, by hashes: of such a file the share may tell another time later.
    QHash<QString, QByteArray> own;
    // A record that could be read before and can't be now: nobody knows what it holds.
    QString unreadable;
    QString holder;
    bool lost = false;
    HeldFolder held; // the last member, since it asks the others
};
