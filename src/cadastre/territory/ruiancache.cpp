#include "cadastre/territory/ruiancache.h"

#include "foundation/files.h"
#include "foundation/number.h"
#include "platform/platform.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>

QString ruianFileName(quint32 KOD, RuianFile file)
{
    static constexpr const char *names[] = {"geo", "budovy", "bound", "parcely"};
    return QString("%1_%2.xml").arg(KOD).arg(names[int(file)]);
}

QReadWriteLock &ruianCacheLock()
{
    static QReadWriteLock lock;
    return lock;
}

RuianCacheScan scanRuianCache(const QString &folder)
{
    RuianCacheScan scan;
    WalkFolderMatching(folder, "*.xml", [&](const QString &name, const QString &subfolder) {
        scan.bytes += quint64(QFileInfo(folder + '/' + subfolder + '/' + name).size());
        if (const quint32 code = uintFromXml(name.toLatin1().constData()))
            scan.areas.insert(code);
    });
    return scan;
}

static QString parcelsOf(const QString &folder, quint32 KOD)
{
    return folder + '/' + ruianFileName(KOD, RuianFile::Parcels);
}

void markRuianAreaUsed(const QString &folder, quint32 KOD)
{
    // Many systems don't note by themselves when a file is read.
    QFile file(parcelsOf(folder, KOD));
    const QDateTime issue = file.fileTime(QFileDevice::FileModificationTime);
    if (file.open(QIODevice::ReadOnly) && file.setFileTime(QDateTime::currentDateTime(), QFileDevice::FileAccessTime)
        && file.fileTime(QFileDevice::FileModificationTime) != issue) // sshfs sets both
        file.setFileTime(issue, QFileDevice::FileModificationTime);
}

void deleteRuianArea(const QString &folder, quint32 KOD)
{
    const QWriteLocker lock(&ruianCacheLock());
    for (const RuianFile file : allRuianFiles)
        QFile::remove(folder + '/' + ruianFileName(KOD, file));
}

// What is left of downloads that the program didn't live to finish. Younger ones may still be running.
static void deleteRemains(const QString &folder, const QDateTime &now)
{
    for (const QString &name : folderNames(folder)) {
        const QString path = folder + '/' + name;
        if (name.startsWith(ruianArrivals) && QFileInfo(path).lastModified().addDays(1) < now)
            QDir(path).removeRecursively();
    }
}

void PurgeRuianCache(const QString &folder, RuianAge age, int days)
{
    const QDateTime now = QDateTime::currentDateTime();
    deleteRemains(folder, now);
    for (const quint32 code : scanRuianCache(folder).areas) {
        const QString parcels = parcelsOf(folder, code);
        const QDateTime since =
            age == RuianAge::SinceLastUse ? QFileInfo(parcels).lastRead() : platform::creationTime(parcels);
        if (days == 0 || !since.isValid() || since.secsTo(now) / (24 * 60 * 60) > days)
            deleteRuianArea(folder, code);
    }
}
