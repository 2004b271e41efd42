#include "foundation/copyfile.h"

#include <QDir>

#include <cerrno>
#include <vector>

namespace fs = std::filesystem;

fs::path systemPath(const QString &path)
{
    return fs::path(QDir::fromNativeSeparators(path).toStdU16String());
}

int copyFileContent(const fs::path &source, const fs::path &target)
{
    std::error_code error, ignored;
    if (fs::copy_file(source, target, error))
        return 0;
    // The library tells of a disk that fills up only that writing failed.
    const bool isFull = error == std::errc::io_error
                        && fs::space(target.parent_path(), ignored).available < fs::file_size(source, ignored);
    return isFull ? ENOSPC : error.value();
}

int reasonWithoutFolder(const std::error_code &error, const fs::path &around)
{
    constexpr std::uintmax_t roomForFolder = 64 << 10;
    std::error_code ignored;
    const bool isDoubtful = error == std::errc::file_exists || error == std::errc::operation_not_permitted;
    return isDoubtful && fs::space(around, ignored).available < roomForFolder ? ENOSPC : error.value();
}

// In one pass: a share gives a file that another program has open a new name again and again.
static std::vector<fs::path> contentOf(const fs::path &folder)
{
    std::vector<fs::path> content;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        content.push_back(entry->path());
    return content;
}

bool removeTree(const fs::path &path, const std::atomic<bool> &stop)
{
    std::error_code error;
    if (fs::is_directory(fs::symlink_status(path, error)))
        for (const fs::path &inner : contentOf(path)) {
            if (stop)
                return false;
            removeTree(inner, stop);
        }
    fs::remove(path, error);
    return !error;
}
