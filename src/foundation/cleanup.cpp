#include "foundation/cleanup.h"

#include "foundation/copyfile.h"
#include "foundation/files.h"
#include "foundation/folders.h"
#include "platform/listing.h"

#include <QDir>
#include <QFileInfo>
#include <QMutex>

// ---- places outside the program's own folders

static QMutex mutex;         // several jobs may write archives
static QStringList expected; // where this copy of the program does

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
    expected += folder;
    const QString note = notePath();
    const QStringList noted = notedFolders(note);
    if (!noted.contains(folder))
        noteFolders(note, noted + QStringList(folder));
}

static bool hasUnfinished(const QString &folder)
{
    return !QFileInfo::exists(folder) || FileExists(folder + "/~*.rozepsano*"); // its disk may come back
}

// A share may answer slowly, or never. Archives are written meanwhile.
static void cleanNotedFolders(const QString &note, const std::atomic<bool> &stop)
{
    QMutexLocker lock(&mutex);
    const QStringList noted = notedFolders(note);
    lock.unlock();
    QStringList clean;
    for (const QString &folder : noted) {
        removeLeftovers({folder, 0}, stop);
        if (!hasUnfinished(folder))
            clean += folder;
        if (stop) // the program may be gone by now but for this thread
            return;
    }
    lock.relock();
    QStringList left = notedFolders(note);
    if (left.removeIf([&](const QString &folder) { return clean.contains(folder) && !expected.contains(folder); }) > 0)
        noteFolders(note, left);
}

// ----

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
            removeTree(systemPath(path), stop);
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
    isStopped = std::make_shared<std::atomic<bool>>(false);
    // The user may choose other folders meanwhile.
    thread.reset(QThread::create([places = std::move(places), note = notePath(), isStopped = isStopped] {
        for (const LeftoverPlace &place : places)
            removeLeftovers(place, *isStopped);
        if (!*isStopped)
            cleanNotedFolders(note, *isStopped);
    }));
    thread->start(QThread::LowPriority);
}

void LeftoverCleanup::stop()
{
    constexpr int longestWait = 2000;
    if (!thread)
        return;
    *isStopped = true;
    if (!thread->wait(longestWait))
        static_cast<void>(thread.release()); // a share that doesn't answer holds it, and must not hold the program
    thread.reset();
}
