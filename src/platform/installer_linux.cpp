#include "platform/installer.h"

#include "platform/platform.h"

#include <QDir>
#include <QProcess>
#include <QStandardPaths>

QString platform::packageExtension()
{
    return ".deb";
}

bool platform::isForPrograms(const QString &path)
{
    return path.startsWith("/opt/") || path.startsWith("/usr/") || path.contains("Program Files"); // on a Windows disk
}

bool platform::installPackage(const QString &path, const QByteArray &release, const QByteArray &signature)
{
    if (QDir::cleanPath(programFolder()) != PACKAGE_FOLDER || QStandardPaths::findExecutable("pkexec").isEmpty())
        return false;
    // pkexec refuses to serve whose parent has ended, so setsid waits for it in the program's place.
    return QProcess::startDetached("setsid",
                                   {"--fork", "--wait", "pkexec", programFolder() + "/MerixUpdate",
                                    QFileInfo(path).absoluteFilePath(), release.toBase64(), signature.toBase64()});
}
