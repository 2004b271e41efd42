#include "platform/listing.h"

#include <QFile>

#include <memory>
#include <string_view>

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

static Entry::Kind kindOf(mode_t mode)
{
    return S_ISDIR(mode) ? Entry::Folder : S_ISLNK(mode) ? Entry::Link : Entry::File;
}

// Some file systems tell the names alone.
static Entry::Kind kindOf(DIR *folder, const dirent &entry)
{
    struct stat status = {};
    if (entry.d_type != DT_UNKNOWN)
        return kindOf(DTTOIF(entry.d_type));
    return fstatat(dirfd(folder), entry.d_name, &status, AT_SYMLINK_NOFOLLOW) == 0 ? kindOf(status.st_mode)
                                                                                   : Entry::File;
}

std::vector<Entry> entriesOf(const QString &path)
{
    std::vector<Entry> entries;
    const std::unique_ptr<DIR, int (*)(DIR *)> folder(opendir(QFile::encodeName(path).constData()), closedir);
    if (!folder)
        return entries;
    while (const dirent *entry = readdir(folder.get()))
        if (const std::string_view name = entry->d_name; name != "." && name != "..")
            entries.push_back({QFile::decodeName(entry->d_name), kindOf(folder.get(), *entry)});
    return entries;
}

Stamp stampOf(const QString &file)
{
    struct stat status = {};
    if (stat(QFile::encodeName(file).constData(), &status) != 0)
        return {};
    return {status.st_size, qint64(status.st_mtim.tv_sec) * 1000 + status.st_mtim.tv_nsec / 1'000'000};
}

Stamp presentStampOf(const QString &path)
{
    const int file =
        open(QFile::encodeName(path).constData(), O_RDONLY | O_NONBLOCK | O_CLOEXEC); // sshfs asks only now
    if (file < 0)
        return stampOf(path);
    struct statx status = {};
    statx(file, "", AT_EMPTY_PATH | AT_STATX_FORCE_SYNC, STATX_SIZE | STATX_MTIME, &status);
    close(file);
    return {qint64(status.stx_size), qint64(status.stx_mtime.tv_sec) * 1000 + status.stx_mtime.tv_nsec / 1'000'000};
}

} // namespace platform
