#include "foundation/heldfolder.h"

#include "foundation/files.h"

#include <QDir>
#include <QReadWriteLock>

#include <algorithm>
#include <vector>

// Whoever is asked may write, too, as when he locks the folder again.
static QReadWriteLock registry(QReadWriteLock::Recursive);
static std::vector<const HeldFolder *> held;

static thread_local bool wasAsked = false;

HeldFolder::HeldFolder(const QString &root, Refusal refusal, Written written)
    : root(QDir::cleanPath(slashed(root)) + '/')
    , realRoot(QFileInfo::exists(root) ? QFileInfo(root).canonicalFilePath() + '/' : this->root)
    , refusal(std::move(refusal))
    , written(std::move(written))
{
    const QWriteLocker lock(&registry);
    held.push_back(this);
}

HeldFolder::~HeldFolder()
{
    const QWriteLocker lock(&registry);
    std::erase(held, this);
}

QString HeldFolder::nameOf(const QString &path) const
{
    const QString clean = QDir::cleanPath(slashed(path));
    for (const QString &folder : {root, realRoot})
        if (clean.startsWith(folder))
            return clean.mid(folder.size());
    return {};
}

WriteRefusal refusalToWrite(const QString &path)
{
    if (wasAsked)
        return {};
    const QReadLocker lock(&registry);
    for (const HeldFolder *folder : held)
        if (const QString name = folder->nameOf(path); !name.isEmpty())
            return folder->refusal(name);
    return {};
}

void tellWritten(const QString &path)
{
    const QReadLocker lock(&registry);
    for (const HeldFolder *folder : held)
        if (const QString name = folder->nameOf(path); !name.isEmpty())
            folder->written(name);
}

AskedToWrite::AskedToWrite()
    : before(std::exchange(wasAsked, true))
{
}

AskedToWrite::~AskedToWrite()
{
    wasAsked = before;
}
