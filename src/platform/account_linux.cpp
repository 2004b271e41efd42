#include "platform/account.h"

#include <QFile>

#include <cerrno>

#include <sys/stat.h>
#include <unistd.h>

bool platform::isAdministrator()
{
    return geteuid() == 0;
}

bool platform::makePrivateFolder(const QString &path)
{
    constexpr mode_t onlyOwner = S_IRWXU, everybody = S_IRWXU | S_IRWXG | S_IRWXO;
    const QByteArray encoded = QFile::encodeName(path);
    const char *name = encoded.constData();
    struct stat found;
    if ((mkdir(name, onlyOwner) != 0 && errno != EEXIST) || lstat(name, &found) != 0)
        return false;
    if (!S_ISDIR(found.st_mode) || found.st_uid != geteuid())
        return false;
    return (found.st_mode & everybody) == onlyOwner || chmod(name, onlyOwner) == 0;
}

void platform::takeOverGroup(const std::filesystem::path &path, const std::filesystem::path &other)
{
    struct stat own, model;
    if (lstat(path.c_str(), &own) != 0 || S_ISLNK(own.st_mode) || stat(other.c_str(), &model) != 0)
        return;
    if (own.st_gid != model.st_gid && chown(path.c_str(), uid_t(-1), model.st_gid) != 0)
        return;
    constexpr mode_t everything = 07777;
    mode_t rights = model.st_mode & S_IRWXG;
    if (S_ISDIR(own.st_mode))
        rights |= model.st_mode & S_ISGID;
    else if (S_ISDIR(model.st_mode))
        rights &= mode_t(~S_IXGRP);
    const mode_t mode = (own.st_mode & everything) | rights;
    if (mode != (own.st_mode & everything))
        chmod(path.c_str(), mode);
}
