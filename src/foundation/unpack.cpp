#include "foundation/unpack.h"

#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/parallel.h"
#include "platform/platform.h"

#include <QDir>
#include <QHash>
#include <QMutex>
#include <QStorageInfo>

#include <cerrno>
#include <map>

static bool staysInFolder(const QString &name)
{
    const auto isPlain = [](const QString &part) { return part == "." || storedFileName(part) == part; };
    return !name.isEmpty() && !name.startsWith('/') && !name.contains(':')
           && std::ranges::all_of(name.split('/', Qt::SkipEmptyParts), isPlain);
}

static bool hasRoom(const QString &folder, quint64 size)
{
    const QStorageInfo disk(existingPath(folder));
    return !disk.isValid() || quint64(disk.bytesAvailable()) > size;
}

// Names come first: they cost nothing, and what follows reads the whole archive.
static bool checkNames(const QString &folder, const ZipReader &archive, QString *error)
{
    // Hundreds of valuations with their photographs.
    constexpr quint64 mostBytes = quint64(4) << 30;
    constexpr qsizetype mostEntries = 200'000, longestName = 1000;
    if (archive.names().size() > mostEntries)
        return fail(error, "Archiv je příliš velký.");
    quint64 size = 0;
    for (qsizetype i = 0; i < archive.names().size(); ++i) {
        const QString name = slashed(archive.names()[i]);
        if (name.size() > longestName)
            return fail(error, "Archiv obsahuje položku s příliš dlouhým názvem.");
        if (!staysInFolder(name) || archive.isLink(i))
            return fail(error, "Archiv obsahuje položku, která vede mimo adresář určený k rozbalení:\r\n" + name);
        if ((size += archive.size(i)) > mostBytes)
            return fail(error, "Archiv je příliš velký.");
    }
    return hasRoom(folder, size) || fail(error, platform::errorText(ENOSPC));
}

static bool checkContents(const ZipReader &archive, QString *error)
{
    for (qsizetype i = 0; i < archive.names().size(); ++i)
        if (!archive.read(i))
            return fail(error, archive.isEncrypted(i) ? "Pravděpodobně špatné/neplatné heslo."
                                                      : "Položku archivu nelze rozbalit:\r\n" + archive.names()[i]);
    return true;
}

namespace {
// Where an archive's files belong, whatever letter case their names have here or within the archive. Each folder is
// listed once, since it may hold thousands.
class Places {
public:
    explicit Places(const QString &root)
        : root(root)
    {
    }

    const QString &folder(const QString &name) { return known(name).path; }
    QString file(const QString &name)
    {
        Folder &above = known(folderOf(name));
        QString &own = above.files[ownName(name).toLower()];
        if (own.isEmpty())
            own = ownName(name);
        return above.path + '/' + own;
    }

private:
    struct Folder {
        QString path;
        QHash<QString, QString> files; // by their names in lower case
    };
    static QString folderOf(const QString &name) { return name.left(std::max<qsizetype>(name.lastIndexOf('/'), 0)); }
    static QString ownName(const QString &name) { return name.mid(name.lastIndexOf('/') + 1); }
    Folder &known(const QString &name)
    {
        const auto [place, isNew] = folders.try_emplace(name.toLower());
        Folder &folder = place->second;
        if (isNew) {
            folder.path = existingPath(name.isEmpty() ? root : known(folderOf(name)).path + '/' + ownName(name));
            for (const QString &file : fileNames(folder.path, "*.*"))
                folder.files[file.toLower()] = file;
        }
        return folder;
    }

    const QString root;
    std::map<QString, Folder> folders;
};
} // namespace

std::optional<int> unpackInto(const QString &folder, const ZipReader &archive, QString *error,
                              const std::function<QString(const QString &name)> &newName)
{
    if (!checkNames(folder, archive, error) || !checkContents(archive, error))
        return {};
    Places places(folder);
    std::vector<std::pair<qsizetype, QString>> files;
    QStringList folders;
    for (qsizetype i = 0; i < archive.names().size(); ++i) {
        const QString stored = slashed(archive.names()[i]);
        const bool isFolder = stored.endsWith('/');
        QString name = QDir::cleanPath(stored);
        if (newName)
            name = newName(isFolder ? name + '/' : name);
        if (name.isEmpty())
            continue;
        if (isFolder)
            folders += places.folder(QDir::cleanPath(name));
        else
            files.emplace_back(i, places.file(name));
    }
    for (const QString &wanted : folders)
        CreateFolderPath(wanted);

    QMutex reading; // one thread at a time
    std::vector<QString> failures(files.size());
    const auto write = [&](std::size_t index) {
        const auto &[entry, path] = files[index];
        QMutexLocker lock(&reading);
        const auto bytes = archive.read(entry);
        lock.unlock();
        CreateFolderPath(QFileInfo(path).path());
        if (QString why; !bytes || !writeFileSafely(path, *bytes, &why))
            failures[index] = QString("Nelze zapsat soubor %1\r\n%2").arg(QDir::toNativeSeparators(path), why);
    };
    constexpr int mostWriters = 8; // each waits for the disk
    inParallel(files.size(), write, mostWriters);
    std::erase(failures, QString());
    if (!failures.empty())
        return fail(error, failures.front(), std::optional<int>());
    return int(files.size());
}
