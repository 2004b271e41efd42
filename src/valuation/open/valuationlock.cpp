#include "valuation/open/valuationlock.h"

#include "foundation/diskaway.h"
#include "foundation/files.h"
#include "foundation/writetogether.h"
#include "platform/platform.h"
#include "valuation/open/openvaluation.h"
#include "valuation/open/valuationlist.h"

#include <QCryptographicHash>
#include <QFileInfo>

static constexpr char lockName[] = "lock.txt";

ValuationLock::ValuationLock(const QString &root, std::function<void()> onLost)
    : root(root)
    , path(root + '/' + lockName)
    , onLost(std::move(onLost))
    , held(
          root, [this](const QString &file) { return refusal(file); },
          [this](const QString &file) { noteWritten(file); })
{
    if (const QString why = write(); !why.isEmpty())
        reportUnwritten(path, why);
    found = std::async(std::launch::async, [this] { return present(platform::stampOf); }).share();
}

ValuationLock::~ValuationLock()
{
    if (isOurs())
        DeleteFileChecked(path);
}

// A share may give a file another time once it has it, that of its own clock; one that is set stays.
static QDateTime markWithTime(const QString &path)
{
    QFile file(path);
    if (file.open(QIODevice::ReadWrite))
        file.setFileTime(QDateTime::currentDateTime(), QFileDevice::FileModificationTime);
    file.close();
    return QFileInfo(path).lastModified();
}

// Why that failed, or nothing.
QString ValuationLock::write()
{
    WriteTogether atOnce; // whatever it is written along with
    QString why;
    if (WriteUnicodeTextFile(path, lockHolder(), &why) && atOnce.finish(&why))
        lockTime = markWithTime(path);
    return why;
}

// This user may also have opened the valuation in another copy of the program.
bool ValuationLock::isOurs() const
{
    QString text;
    return lockTime.isValid() && QFileInfo(path).lastModified() == lockTime && ReadTextFile(path, text) == 0
           && text == lockHolder();
}

// What people work on lies in records.
static bool isRecord(const QString &name)
{
    return name.endsWith(".xml", Qt::CaseInsensitive);
}

// The subfolder is empty or ends with a slash.
void ValuationLock::lookUp(const QString &subfolder, StampOf stampOf, Stamps &stamps) const
{
    const QString folder = root + '/' + subfolder;
    const std::vector<platform::Entry> entries = platform::entriesOf(folder);
    if (entries.empty() && !QFileInfo(folder).isReadable())
        stamps[subfolder] = {};
    for (const platform::Entry &entry : entries)
        if (entry.kind == platform::Entry::Folder)
            lookUp(subfolder + entry.name + '/', stampOf, stamps);
        else if (isRecord(entry.name))
            stamps[subfolder + entry.name] = stampOf(folder + entry.name);
}

ValuationLock::Stamps ValuationLock::present(StampOf stampOf) const
{
    Stamps stamps;
    lookUp({}, stampOf, stamps);
    return stamps;
}

// Empty while the file can't be read.
QByteArray ValuationLock::contentOf(const QString &name) const
{
    QByteArray bytes;
    return ReadFileBytes(root + '/' + name, bytes) == 0 ? QCryptographicHash::hash(bytes, QCryptographicHash::Sha1)
                                                        : QByteArray();
}

void ValuationLock::noteWritten(const QString &name)
{
    if (!isRecord(name))
        return;
    const QByteArray content = contentOf(name);
    const std::lock_guard lock(mutex);
    own[name] = content;
}

// One newer record makes the whole valuation newer, but only what can be read tells so. What is missing was more likely
// removed by this program.
bool ValuationLock::hasNewer()
{
    const platform::Stamp unknown;
    const Stamps &before = found.get(), stamps = present(platform::presentStampOf);
    for (const QString &name : stamps.keys()) {
        const auto written = own.find(name);
        const bool isUntouched = before.contains(name) && before[name] == stamps[name];
        const bool wasUnknown = before.contains(name) && before[name] == unknown;
        if (written == own.end() && (isUntouched || wasUnknown))
            continue;
        const QByteArray content = contentOf(name);
        if (content.isEmpty() || stamps[name] == unknown)
            unreadable = name;
        else if (written == own.end() || (!written->isEmpty() && *written != content))
            return true;
        else
            *written = content; // which couldn't be read when it was written
    }
    return false;
}

// The disk may be back by the time that the others have been looked at.
bool ValuationLock::isMoved() const
{
    return !isDiskAway(root) && findValuation(ExtractFileName(root).section('_', 0, 0).toULongLong())
           && !FileExists(root);
}

// While its disk is away, nothing can be told of the valuation, and nothing written either.
bool ValuationLock::findLoss()
{
    unreadable.clear();
    if (lost || isOurs() || !(FileExists(root) ? hasNewer() : isMoved()))
        return lost;
    lost = true;
    ReadTextFile(path, holder);
    QMetaObject::invokeMethod(&receiver, onLost, Qt::QueuedConnection);
    return true;
}

bool ValuationLock::isLost()
{
    const std::lock_guard lock(mutex);
    return findLoss();
}

QString ValuationLock::newHolder()
{
    const std::lock_guard lock(mutex);
    return holder;
}

WriteRefusal ValuationLock::refusal(const QString &name)
{
    if (name == lockName)
        return {};
    const std::lock_guard lock(mutex);
    if (findLoss())
        return {"V ocenění mezitím pokračoval někdo jiný.", true};
    if (!unreadable.isEmpty())
        return {
            "Ocenění teď nelze přečíst celé, a tak není jisté, jestli v něm mezitím nepokračoval někdo jiný:\r\n\r\n"
            + unreadable + "\r\n\r\nNejspíš soubor na chvíli drží jiný program. Zkuste to znovu."};
    if (FileExists(root) && !isOurs())
        write(); // when that fails, so will the file's own writing; the UI thread may wait for this one and can't tell it
    return {};
}
