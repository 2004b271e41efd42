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
