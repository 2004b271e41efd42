#include "foundation/cleanup.h"

#include "foundation/copyfile.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "platform/listing.h"

#include <QDir>
#include <QFileInfo>
#include <QMutex>

#include <filesystem>

// ---- places outside the program's own folders

static QMutex mutex; // several jobs may write archives

static QString notePath()
{
    return ownFile("Rozepsane.txt");
}

static QStringList notedFolders(const QString &note)
{
    QString lines;
    ReadTextFile(note, lines);
    return lines.split('\n', Qt::SkipEmptyParts);
}

static void noteFolders(const QString &note, const QStringList &noted)
{
    WriteUnicodeTextFile(note, noted.join('\n'));
}

void expectLeftovers(const QString &folder)
{
    const auto isAbove = [&](const QString &own) { return !own.isEmpty() && (folder + '/').startsWith(own + '/'); };
    if (folders().own.isEmpty() || isAbove(folders().data) || isAbove(folders().temp))
        return;
    const QMutexLocker lock(&mutex);
    const QString note = notePath();
    const QStringList noted = notedFolders(note);
    if (!noted.contains(folder))
        noteFolders(note, noted + QStringList(folder));
}

static bool hasUnfinished(const QString &folder)
{
    return !QFileInfo::exists(folder) || FileExists(folder + "/~*.rozepsano*"); // its disk may come back
}

static void cleanNotedFolders(const QString &note, const std::atomic<bool> &stop)
{
    const QMutexLocker lock(&mutex);
    const QStringList noted = notedFolders(note);
    for (const QString &folder : noted)
        removeLeftovers({folder, 0}, stop);
    QStringList left = noted;
    left.removeIf([](const QString &folder) { return !hasUnfinished(folder); });
    if (left != noted)
        noteFolders(note, left);
}

// ----

// Step by step, since it may be large and the program about to end. What lies behind a link may belong to others, and is
// never removed with it.
static void removeEntry(const QString &path, platform::Entry::Kind kind, const std::atomic<bool> &stop)
{
    if (kind != platform::Entry::Folder) {
        QFile::remove(path);
        return;
    }
    for (const platform::Entry &inner : platform::entriesOf(path))
        if (!stop)
            removeEntry(path + '/' + inner.name, inner.kind, stop);
    std::error_code error;
    if (!stop) // a name in no character set can't be said above
        std::filesystem::remove_all(systemPath(path), error);
}

void removeLeftovers(const LeftoverPlace &place, const std::atomic<bool> &stop)
{
    const auto leadsOn = [&place](const platform::Entry &entry, const QString &path) {
        return entry.kind == platform::Entry::Folder
               || (place.isAcrossLinks && entry.kind == platform::Entry::Link && QFileInfo(path).isDir());
    };
    for (const platform::Entry &entry : platform::entriesOf(place.folder)) {
        if (stop)
            return;
        const QString path = place.folder + '/' + entry.name;
        if (isLeftOver(path))
            removeEntry(path, entry.kind, stop);
        else if (place.levels > 0 && leadsOn(entry, path))
            removeLeftovers({path, place.levels - 1, place.isAcrossLinks}, stop);
    }
}

LeftoverCleanup::~LeftoverCleanup()
{
    stop();
}

void LeftoverCleanup::start(std::vector<LeftoverPlace> places)
{
    stop();
    isStopped = false;
    // The user may choose other folders meanwhile.
    thread.reset(QThread::create([this, places = std::move(places), note = notePath()] {
        for (const LeftoverPlace &place : places)
            removeLeftovers(place, isStopped);
        cleanNotedFolders(note, isStopped);
    }));
    thread->start(QThread::LowPriority);
}

void LeftoverCleanup::stop()
{
    isStopped = true;
    if (thread)
        thread->wait();
    thread.reset();
}
