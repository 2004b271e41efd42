#include "platform/installer.h"

#include "platform/platform.h"

#include <QDir>
#include <QProcess>
#include <QStandardPaths>

static constexpr char folderOfPackage[] = "/opt/MerixCORE";

QString platform::packageExtension()
{
    return ".deb";
}

bool platform::installPackage(const QString &path)
{
    if (QDir::cleanPath(programFolder()) != folderOfPackage || QStandardPaths::findExecutable("pkexec").isEmpty())
        return false;
    // pkexec refuses to serve whose parent has ended, so setsid waits for it in the program's place. A lower version is
    // an update, too.
    return QProcess::startDetached("setsid", {"--fork", "--wait", "pkexec", "apt-get", "install", "--yes",
                                              "--allow-downgrades", QFileInfo(path).absoluteFilePath()});
}
