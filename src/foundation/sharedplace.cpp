#include "foundation/sharedplace.h"

#include "foundation/copyfile.h"
#include "foundation/folders.h"
#include "platform/account.h"

#include <algorithm>

namespace fs = std::filesystem;

static bool isBelow(const QString &path, const QString &folder)
{
    return !folder.isEmpty() && path.startsWith(folder + '/');
}

static bool isShared(const QString &path)
{
    const Folders &all = folders();
    return (isBelow(path, all.cfg) || isBelow(path, all.data) || isBelow(path, all.kn)) && !isBelow(path, all.user);
}

// From above, since each takes over what the folder around it has by then.
static void shareTree(const fs::path &path)
{
    platform::takeOverGroup(path, path.parent_path());
    std::error_code error;
    if (fs::is_directory(fs::symlink_status(path, error)))
        for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error))
            shareTree(entry->path());
}

void shareAsAround(const QString &path)
{
    if (isShared(path))
        shareTree(systemPath(path));
}

void shareAsBefore(const QString &complete, const QString &target)
{
    std::error_code error;
    const fs::path present = systemPath(target);
    if (!isShared(target))
        return;
    const bool isReplaced = fs::is_regular_file(fs::symlink_status(present, error)); // a link gives way to a new file
    platform::takeOverGroup(systemPath(complete), isReplaced ? present : present.parent_path());
}
