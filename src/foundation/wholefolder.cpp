#include "foundation/wholefolder.h"

#include "foundation/copyfile.h"
#include "foundation/files.h"
#include "foundation/sharedplace.h"
#include "foundation/writetogether.h"
#include "platform/documentlock.h"
#include "platform/flush.h"

#include <QFileInfo>

#include <cerrno>
#include <filesystem>
#include <set>

namespace fs = std::filesystem;

static QString folderAround(const QString &path)
{
    return QFileInfo(path).path();
}

// Links are followed: what they lead to belongs to the whole. Nobody has the copy's documents open, whoever has the
// source's.
static std::error_code copyContent(const fs::path &source, const fs::path &target, const std::set<fs::path> &leftOut)
{
    std::error_code error, ignored; // some shares keep neither times nor permissions
    for (fs::directory_iterator entry(source, error), end; !error && entry != end; entry.increment(error)) {
        const fs::path name = entry->path().filename(), copy = target / name;
        if (platform::isDocumentLock(QString::fromStdString(name.string())) || leftOut.contains(entry->path()))
            continue;
        if (entry->is_directory(error)) {
            if (fs::create_directory(copy, error))
                error = copyContent(entry->path(), copy, leftOut);
            else
                error.assign(reasonWithoutFolder(error, target), std::system_category());
        } else if (!error) {
            error.assign(copyFileContent(entry->path(), copy), std::system_category());
            fs::last_write_time(copy, fs::last_write_time(entry->path(), ignored), ignored);
        }
        if (error)
            return error;
    }
    if (!error)
        fs::permissions(target, fs::status(source, ignored).permissions(), ignored);
    return error;
}

// Whatever happens on the way, it is no whole any more. Gives what is left of it.
static QString removeWhole(const QString &folder)
{
    const QString leaving = unfinishedPath(folder);
    if (replaceFile(folder, leaving) != 0)
        return folder;
    return removeTree(systemPath(leaving)) ? QString() : leaving;
}

int makeWholeFolder(const QString &target, const FolderStep &fill)
{
    if (QFileInfo::exists(target))
        return EEXIST;
    if (const int code = CreateFolderPath(folderAround(target)))
        return code;
    const QString unfinished = unfinishedPath(target);
    std::error_code error;
    fs::create_directory(systemPath(unfinished), error);
    int code = reasonWithoutFolder(error, systemPath(folderAround(target)));
    if (!code)
        code = fill(unfinished);
    if (!code)
        shareAsAround(unfinished);
    if (!code)
        code = flushTree(unfinished);
    if (!code)
        code = replaceFile(unfinished, target);
    if (!code)
        return platform::flushFolder(folderAround(target));
    removeTree(systemPath(unfinished));
    return code;
}

int copyWholeFolder(const QString &source, const QString &target, const FolderStep &complete,
                    const QStringList &leftOut)
{
    std::set<fs::path> links;
    for (const QString &link : leftOut)
        links.insert(systemPath(source + '/' + link));
    return makeWholeFolder(target, [&](const QString &copy) {
        const std::error_code error = copyContent(systemPath(source), systemPath(copy), links);
        return error ? error.value() : complete(copy);
    });
}

static FolderMove moveToOtherDisk(const QString &source, const QString &target, const FolderStep &complete)
{
    if (const int code = copyWholeFolder(source, target, complete))
        return {code};
    // From here on there are two wholes, and never less than one.
    const QString leaving = unfinishedPath(source);
    if (const int code = replaceFile(source, leaving))
        return {code, removeWhole(target)};
    return {0, removeTree(systemPath(leaving)) ? QString() : leaving};
}

FolderMove moveWholeFolder(const QString &source, const QString &target, const FolderStep &complete,
                           const std::function<bool()> &mayCopy)
{
    if (QFileInfo::exists(target))
        return {EEXIST};
    if (const int code = CreateFolderPath(folderAround(target)))
        return {code};
    int code = replaceFile(source, target);
    if (code == EXDEV)
        return mayCopy && !mayCopy() ? FolderMove{ECANCELED} : moveToOtherDisk(source, target, complete);
    if (code)
        return {code};
    code = complete(target);
    if (code && replaceFile(target, source) != 0)
        return {code, target};
    platform::flushFolder(folderAround(source));
    platform::flushFolder(folderAround(target));
    return {code};
}
