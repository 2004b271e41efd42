#include "wsdp/orderrecord.h"

#include "foundation/files.h"
#include "platform/platform.h"

#include <QFileInfo>

static constexpr const char *withoutExtension = "*.";

std::span<const Field> WsdpOrderRecord::fields()
{
    static constexpr Field table[] = {
        inMemory<&WsdpOrderRecord::id>(),
        inMemory<&WsdpOrderRecord::storage>(),
        field<&WsdpOrderRecord::user>("user"),
        field<&WsdpOrderRecord::person>("person"),
        field<&WsdpOrderRecord::subject>("Subject"),
        field<&WsdpOrderRecord::orderedOn>("orderedOn"),
        field<&WsdpOrderRecord::isRepeat>("isRepeat"),
        field<&WsdpOrderRecord::failed>("failed"),
        field<&WsdpOrderRecord::partner>("partner"),
        field<&WsdpOrderRecord::fetchBegun>("fetchBegun"),
        field<&WsdpOrderRecord::savedAs>("savedAs"),
        field<&WsdpOrderRecord::savedName>("savedName"),
        field<&WsdpOrderRecord::isUnsorted>("isUnsorted"),
    };
    return table;
}

// In small offices the users of all computers often have one name.
static const QString &personHere()
{
    static const platform::ComputerInfo here = platform::computerInfo();
    static const QString name = here.user + '@' + here.computer;
    return name;
}

// Empty while the folder isn't known.
static QString pathOf(WsdpStorage storage, quint64 id)
{
    const QString folder = storage.folder(WsdpKind::Other);
    return folder.isEmpty() ? folder : folder + '/' + QString::number(id);
}

WsdpOrderRecord WsdpOrderRecord::begin(const WsdpAccount &account, quint64 id, const WsdpSubject &subject)
{
    return {.id = id,
            .storage = {account.isTrial()},
            .user = account.user,
            .person = personHere(),
            .subject = subject,
            .orderedOn = DateDMY::today()};
}

std::optional<WsdpOrderRecord> WsdpOrderRecord::load(WsdpStorage storage, quint64 id)
{
    WsdpOrderRecord record;
    if (!id || loadOwnFile(record, pathOf(storage, id)) != FileOk)
        return {};
    record.id = id;
    record.storage = storage;
    return record;
}

std::vector<WsdpOrderRecord> WsdpOrderRecord::loadAll(WsdpStorage storage)
{
    std::vector<WsdpOrderRecord> records;
    if (const QString folder = storage.folder(WsdpKind::Other); !folder.isEmpty())
        for (const QString &name : fileNames(folder, withoutExtension))
            if (auto record = load(storage, name.toULongLong()))
                records.push_back(std::move(*record));
    return records;
}

bool WsdpOrderRecord::save() const
{
    return saveOwnFile(recordType<WsdpOrderRecord>(), this, nullptr, pathOf(storage, id));
}

void WsdpOrderRecord::saveQuietly() const
{
    writeFileSafely(pathOf(storage, id), ownFileBytes(recordType<WsdpOrderRecord>(), this, nullptr));
}

void WsdpOrderRecord::remove() const
{
    QFile::remove(pathOf(storage, id));
}

bool WsdpOrderRecord::isOwn(const WsdpAccount &account) const
{
    return account.user == user && person == personHere();
}

QString WsdpOrderRecord::savedPath() const
{
    const QString name = storedFileName(savedName), path = storage.folder(savedAs) + '/' + name;
    return !name.isEmpty() && QFileInfo(path).isFile() ? path : QString();
}

bool WsdpOrderRecord::isSameIssue(const WsdpOrderRecord &other) const
{
    return subject.overlaps(other.subject) && (!changes() || orderedOn == other.orderedOn);
}

static bool isStillNeeded(const QString &path)
{
    WsdpOrderRecord record;
    return loadOwnFile(record, path) == FileOk && (record.isBegunButUnsaved() || record.isUnsorted);
}

void DeleteOldSestavyFiles(const QString &folder)
{
    if (folder.isEmpty())
        return;
    const QDateTime limit = QDateTime::currentDateTimeUtc().addDays(-2);
    for (const QString &name : fileNames(folder, withoutExtension))
        if (const QString path = folder + '/' + name; QFileInfo(path).lastModified() <= limit && !isStillNeeded(path))
            QFile::remove(path);
}

// A program that was killed while it brought a file to its place has left it where it was first, too.
static void deleteSecondCopies(WsdpStorage storage)
{
    const QString folder = storage.folder(WsdpKind::Other), stem = "sestava-";
    if (folder.isEmpty())
        return;
    for (const QString &name : fileNames(folder, stem + "*.*")) {
        const auto record = WsdpOrderRecord::load(storage, name.section('.', 0, 0).mid(stem.size()).toULongLong());
        if (record && record->savedAs != WsdpKind::Other && !record->savedPath().isEmpty())
            QFile::remove(folder + '/' + name);
    }
}

void purgeWsdpOrderRecords()
{
    for (const bool trial : {false, true}) {
        deleteSecondCopies({trial}); // as long as their records tell of them
        DeleteOldSestavyFiles(WsdpStorage{trial}.folder(WsdpKind::Other));
    }
}
