#include "foundation/copyfile.h"

#include <QDir>

#include <cerrno>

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
