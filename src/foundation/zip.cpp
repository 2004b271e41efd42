#include "foundation/zip.h"

#include "foundation/cleanup.h"
#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/job.h"
#include "foundation/writetogether.h"
#include "platform/platform.h"

#include <QDirIterator>
#include <QFileInfo>

#include <zip.h>

#include <cmath>

// A damaged archive can claim any size.
static constexpr zip_uint64_t largestEntry = 1 << 30;

bool ZipReader::load(const QString &path, QString *error)
{
    QByteArray bytes;
    if (const int code = ReadFileBytes(path, bytes); code != 0)
        return fail(error, platform::errorText(code));
    return parse(bytes, error);
}

// The library would take it for a new archive.
static constexpr char emptyFile[] = "Soubor je prázdný.";

bool ZipReader::open(const QString &path, QString *error)
{
    archive.reset();
    entries.clear();
    const QFileInfo file(path);
    if (file.exists() && file.size() == 0)
        return fail(error, emptyFile);
    return take(zip_open(qUtf8Printable(path), ZIP_RDONLY, nullptr), error);
}

bool ZipReader::parse(const QByteArray &bytes, QString *error)
{
    archive.reset();
    entries.clear();
    packed = bytes;
    if (packed.isEmpty())
        return fail(error, emptyFile);

    zip_source_t *source = zip_source_buffer_create(packed.constData(), zip_uint64_t(packed.size()), 0, nullptr);
    zip_t *opened = source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr;
    if (!opened)
        zip_source_free(source);
    return take(opened, error);
}

bool ZipReader::take(zip_t *opened, QString *error)
{
    archive.reset(opened, zip_discard);
    if (!opened)
        return fail(error, "Soubor není archivem ZIP, nebo je poškozený.");
    for (zip_int64_t i = 0; i < zip_get_num_entries(opened, 0); ++i)
        entries += QString::fromUtf8(zip_get_name(opened, zip_uint64_t(i), ZIP_FL_ENC_GUESS));
    return true;
}

void ZipReader::setPassword(const QString &password)
{
    if (archive)
        zip_set_default_password(archive.get(), password.isEmpty() ? nullptr : qUtf8Printable(password));
}

// What the archive says about an entry.
static std::optional<zip_stat_t> describe(zip_t *archive, qsizetype index)
{
    zip_stat_t entry;
    if (!archive || zip_stat_index(archive, zip_uint64_t(index), 0, &entry) != 0)
        return {};
    return entry;
}

std::optional<QByteArray> ZipReader::read(qsizetype index) const
{
    const auto entry = describe(archive.get(), index);
    if (!entry || entry->size > largestEntry)
        return {};
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(
        zip_fopen_index(archive.get(), zip_uint64_t(index), 0), zip_fclose);
    QByteArray bytes(qsizetype(entry->size), Qt::Uninitialized);
    if (!file || zip_fread(file.get(), bytes.data(), entry->size) != bytes.size())
        return {};
    // The checksum is compared only when reading meets the end.
    char beyond;
    if (zip_fread(file.get(), &beyond, 1) != 0)
        return {};
    return bytes;
}

bool ZipReader::isLink(qsizetype index) const
{
    constexpr zip_uint32_t typeBits = 0170000, link = 0120000; // of a Unix mode, which stands in the upper half
    zip_uint32_t attributes = 0;
    if (archive)
        zip_file_get_external_attributes(archive.get(), zip_uint64_t(index), 0, nullptr, &attributes);
    return (attributes >> 16 & typeBits) == link;
}

bool ZipReader::isEncrypted(qsizetype index) const
{
    const auto entry = describe(archive.get(), index);
    return entry && entry->encryption_method != ZIP_EM_NONE;
}

quint64 ZipReader::size(qsizetype index) const
{
    const auto entry = describe(archive.get(), index);
    return entry ? entry->size : 0;
}

std::vector<ZipEntry> folderEntries(const QString &folder, const QString &name, const QStringList &leftOut,
                                    const QStringList &links)
{
    std::vector<ZipEntry> entries = {{name + '/'}};
    const QDir root(folder);
    constexpr auto all = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    constexpr auto deep = QDirIterator::Subdirectories | QDirIterator::FollowSymlinks;
    for (QDirIterator items(folder, all, deep); items.hasNext();) {
        const QFileInfo item = items.nextFileInfo();
        const QString path = root.relativeFilePath(item.filePath());
        const auto isBehind = [&](const QString &link) { return (path + '/').startsWith(link + '/'); };
        if (std::ranges::any_of(leftOut, [&](const QString &pattern) { return matchesPattern(path, pattern); })
            || std::ranges::any_of(links, isBehind))
            continue;
        const bool isHiddenByShare = item.isSymLink() && item.symLinkTarget().isEmpty();
        if (!item.isFile() && !item.isDir() && !isHiddenByShare) // a link that leads nowhere, for instance
            continue;
        if (item.isDir() && item.isReadable())
            entries.push_back({name + '/' + path + '/'});
        else // what is closed or hidden, too: packing it fails, and nobody takes the archive for a whole one
            entries.push_back({name + '/' + path, item.filePath()});
    }
    std::ranges::sort(entries, {}, &ZipEntry::name);
    return entries;
}

// Photographs and their like only cost time when they are packed once more.
static bool isPacked(const QString &name)
{
    static const QStringList kinds = {"jpg", "jpeg", "png", "zip", "docx", "xlsx", "pdf", "mp4"};
    return kinds.contains(name.section('.', -1), Qt::CaseInsensitive);
}

static bool addEntry(zip_t *archive, const ZipEntry &entry)
{
    const QByteArray name = entry.name.toUtf8();
    if (name.endsWith('/'))
        return zip_dir_add(archive, name.constData(), ZIP_FL_ENC_UTF_8) >= 0;
    zip_source_t *source = zip_source_file(archive, qUtf8Printable(entry.file), 0, -1);
    const zip_int64_t index = source ? zip_file_add(archive, name.constData(), source, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
        zip_source_free(source);
        return false;
    }
    return !isPacked(entry.name) || zip_set_file_compression(archive, zip_uint64_t(index), ZIP_CM_STORE, 0) == 0;
}

namespace {

// The library counts entries, people wait for bytes.
class PackingProgress {
public:
    PackingProgress(zip_t *archive, const std::vector<ZipEntry> &entries, Progress2 &job)
        : job(job)
    {
        for (const ZipEntry &entry : entries)
            bytesBefore.push_back(bytesBefore.back() + double(QFileInfo(entry.file).size()));
        job.setBusy(0, false);
        job.setRange(0, steps);
        constexpr double smallestChange = 1e-4;
        zip_register_progress_callback_with_state(
            archive, smallestChange,
            [](zip_t *, double share, void *self) { static_cast<PackingProgress *>(self)->show(share); }, nullptr,
            this);
        zip_register_cancel_callback_with_state(
            archive, [](zip_t *, void *self) { return int(static_cast<PackingProgress *>(self)->job.aborted()); },
            nullptr, this);
    }

private:
    void show(double shareOfEntries)
    {
        const double entries = shareOfEntries * double(bytesBefore.size() - 1);
        const auto present = std::min(std::size_t(entries), bytesBefore.size() - 2);
        const double done = std::lerp(bytesBefore[present], bytesBefore[present + 1], entries - double(present));
        job.setPosition(0, int(steps * done / std::max(bytesBefore.back(), 1.0)));
    }

    static constexpr int steps = 1000;
    Progress2 &job;
    std::vector<double> bytesBefore = {0};
};

} // namespace

// For people, who also want to know which file can't be read: the library doesn't tell.
static QString whyNotPacked(zip_t *archive, const std::vector<ZipEntry> &entries)
{
    const zip_error_t *error = zip_get_error(archive);
    const int code = zip_error_system_type(error) == ZIP_ET_SYS ? zip_error_code_system(error) : 0;
    const QString why = code ? platform::errorText(code) : QString::fromUtf8(zip_strerror(archive));
    const int kind = zip_error_code_zip(error);
    if (kind != ZIP_ER_OPEN && kind != ZIP_ER_READ)
        return why;
    const auto isUnreadable = [](const ZipEntry &entry) {
        return !entry.file.isEmpty() && !QFile(entry.file).open(QIODevice::ReadOnly);
    };
    const auto unreadable = std::ranges::find_if(entries, isUnreadable);
    return unreadable == entries.end() ? why : QDir::toNativeSeparators(unreadable->file) + "\r\n\r\n" + why;
}

bool packFiles(const QString &archive, const std::vector<ZipEntry> &entries, QString *error, Progress2 *job)
{
    const QString unfinished = unfinishedPath(archive);
    expectLeftovers(QFileInfo(unfinished).path()); // it may take minutes, and lie anywhere
    zip_t *opened = zip_open(qUtf8Printable(unfinished), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!opened)
        return fail(error, "Archiv nelze vytvořit.");
    std::optional<PackingProgress> progress;
    if (job)
        progress.emplace(opened, entries, *job);
    const auto add = [opened](const ZipEntry &entry) { return addEntry(opened, entry); };
    if (std::ranges::all_of(entries, add) && zip_close(opened) == 0) {
        const int code = putInPlace(unfinished, archive);
        return code == 0 || fail(error, platform::errorText(code));
    }
    const QString why = whyNotPacked(opened, entries);
    zip_discard(opened);
    return fail(error, why);
}
