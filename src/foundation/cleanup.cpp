#include "foundation/cleanup.h"

#include "foundation/files.h"
#include "foundation/folders.h"

#include <QDir>
#include <QMutex>

// ---- places outside the program's own folders

static QMutex mutex; // several jobs may write archives

static QStringList notedFolders()
{
    QString lines;
    ReadTextFile(ownFile("Rozepsane.txt"), lines);
    return lines.split('\n', Qt::SkipEmptyParts);
}

static void noteFolders(const QStringList &noted)
{
    WriteUnicodeTextFile(ownFile("Rozepsane.txt"), noted.join('\n'));
}

void expectLeftovers(const QString &folder)
{
    const auto isAbove = [&](const QString &own) { return !own.isEmpty() && (folder + '/').startsWith(own + '/'); };
    if (folders().own.isEmpty() || isAbove(folders().data) || isAbove(folders().temp))
        return;
    const QMutexLocker lock(&mutex);
    const QStringList noted = notedFolders();
    if (!noted.contains(folder))
        noteFolders(noted + QStringList(folder));
}

static bool hasUnfinished(const QString &folder)
{
    return !QFileInfo::exists(folder) || FileExists(folder + "/~*.rozepsano*"); // its disk may come back
}

static void cleanNotedFolders(const std::atomic<bool> &stop)
{
    const QMutexLocker lock(&mutex);
    const QStringList noted = notedFolders();
    for (const QString &folder : noted)
        removeLeftovers({folder, 0}, stop);
    QStringList left = noted;
    left.removeIf([](const QString &folder) { return !hasUnfinished(folder); });
    if (left != noted)
        noteFolders(left);
}

// ----

// What lies behind a link may belong to others, and is never removed with it.
static bool isRealFolder(const QFileInfo &entry)
{
    return entry.isDir() && !entry.isSymLink();
}

static QFileInfoList entriesOf(const QString &folder)
{
    return QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot,
                                      QDir::Unsorted);
}

// Step by step, since it may be large and the program about to end.
static void removeEntry(const QFileInfo &entry, const std::atomic<bool> &stop)
{
    if (!isRealFolder(entry)) {
        QFile::remove(entry.filePath());
        return;
    }
    for (const QFileInfo &inner : entriesOf(entry.filePath()))
        if (!stop)
            removeEntry(inner, stop);
    QDir().rmdir(entry.filePath());
}

void removeLeftovers(const LeftoverPlace &place, const std::atomic<bool> &stop)
{
    for (const QFileInfo &entry : entriesOf(place.folder)) {
        if (stop)
            return;
        if (isLeftOver(entry))
            removeEntry(entry, stop);
        else if (place.levels > 0 && (place.isAcrossLinks ? entry.isDir() : isRealFolder(entry)))
            removeLeftovers({entry.filePath(), place.levels - 1, place.isAcrossLinks}, stop);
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
    thread.reset(QThread::create([this, places = std::move(places)] {
        for (const LeftoverPlace &place : places)
            removeLeftovers(place, isStopped);
        cleanNotedFolders(isStopped);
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
