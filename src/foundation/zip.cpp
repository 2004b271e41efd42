#include "foundation/zip.h"

#include "foundation/failure.h"
#include "foundation/files.h"
#include "platform/platform.h"

#include <zip.h>

// A damaged archive can claim any size.
static constexpr zip_uint64_t largestEntry = 1 << 30;

bool ZipReader::load(const QString &path, QString *error)
{
    QByteArray bytes;
    if (const int code = ReadFileBytes(path, bytes); code != 0)
        return fail(error, platform::errorText(code));
    return parse(bytes, error);
}

bool ZipReader::parse(const QByteArray &bytes, QString *error)
{
    archive.reset();
    entries.clear();
    packed = bytes;
    if (packed.isEmpty()) // the library would take it for a new archive
        return fail(error, "Soubor je prázdný.");

    zip_source_t *source = zip_source_buffer_create(packed.constData(), zip_uint64_t(packed.size()), 0, nullptr);
    zip_t *opened = source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr;
    if (!opened) {
        zip_source_free(source);
        return fail(error, "Soubor není archivem ZIP, nebo je poškozený.");
    }
    archive.reset(opened, zip_discard);
    for (zip_int64_t i = 0; i < zip_get_num_entries(opened, 0); ++i)
        entries += QString::fromUtf8(zip_get_name(opened, zip_uint64_t(i), ZIP_FL_ENC_GUESS));
    return true;
}

std::optional<QByteArray> ZipReader::read(qsizetype index) const
{
    zip_stat_t entry;
    if (!archive || zip_stat_index(archive.get(), zip_uint64_t(index), 0, &entry) != 0 || entry.size > largestEntry)
        return {};
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(
        zip_fopen_index(archive.get(), zip_uint64_t(index), 0), zip_fclose);
    QByteArray bytes(qsizetype(entry.size), Qt::Uninitialized);
    if (!file || zip_fread(file.get(), bytes.data(), entry.size) != bytes.size())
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

static bool addEntry(zip_t *archive, const ZipEntry &entry)
{
    const QByteArray name = entry.name.toUtf8();
    if (name.endsWith('/'))
        return zip_dir_add(archive, name.constData(), ZIP_FL_ENC_UTF_8) >= 0;
    zip_source_t *source = zip_source_file(archive, qUtf8Printable(entry.file), 0, -1);
    if (source && zip_file_add(archive, name.constData(), source, ZIP_FL_ENC_UTF_8) >= 0)
        return true;
    zip_source_free(source);
    return false;
}

// The library itself writes beside the target and renames what is complete.
bool packFiles(const QString &archive, const std::vector<ZipEntry> &entries, QString *error)
{
    zip_t *opened = zip_open(qUtf8Printable(archive), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!opened)
        return fail(error, "Archiv nelze vytvořit.");
    const auto add = [opened](const ZipEntry &entry) { return addEntry(opened, entry); };
    if (std::ranges::all_of(entries, add) && zip_close(opened) == 0)
        return true;
    const QString why = QString::fromUtf8(zip_strerror(opened));
    zip_discard(opened);
    return fail(error, why);
}
