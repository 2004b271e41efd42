#include "server/crash/crashdumps.h"

#include "foundation/files.h"
#include "foundation/net/services.h"
#include "foundation/net/sftp.h"
#include "foundation/scratchfolder.h"
#include "foundation/zip.h"
#include "platform/crashdump.h"
#include "platform/platform.h"

#include <QCoreApplication>
#include <QFileInfo>

static QString dumpFolder()
{
    return platform::localDataFolder() + "/CrashDumps";
}

static QString programName()
{
    return QFileInfo(QCoreApplication::applicationFilePath()).fileName();
}

void leaveCrashDumps()
{
    if (CreateFolderPath(dumpFolder()) != 0)
        return;
    const QString name = QString("%1.%2.dmp").arg(programName()).arg(QCoreApplication::applicationPid());
    platform::leaveCrashDump(dumpFolder() + '/' + name, programName() + ' ' + QCoreApplication::applicationVersion());
}

QStringList findCrashDumps()
{
    QStringList dumps;
    for (const QString &name : fileNames(dumpFolder(), programName() + ".*.dmp"))
        dumps += dumpFolder() + '/' + name;
    return dumps;
}

QString crashCommentPath(const QStringList &dumps)
{
    return QFileInfo(dumps.value(0)).path() + "/Komentar.txt";
}

QString crashPackageName(const QDateTime &time)
{
    return QString("Dump_%1_%2.zip").arg(services().userNumberText(), time.toString("yyyy-MM-dd_HH-mm-ss"));
}

bool packCrashDumps(const QString &package, const QStringList &dumps, const QString &comment, const QString &computer,
                    QString *error)
{
    std::vector<ZipEntry> entries;
    for (const QString &dump : dumps)
        if (FileExists(dump))
            entries.push_back({.name = ExtractFileName(dump), .file = dump});

    const ScratchFolder texts;
    const auto add = [&](const QString &name, const QString &text) {
        if (text.isEmpty())
            return true;
        entries.push_back({.name = name, .file = texts.filePath(name)});
        return writeFileSafely(texts.filePath(name), text.toUtf8(), error);
    };
    return add("Message.txt", comment) && add("Computer.txt", computer) && packFiles(package, entries, error);
}

int UploadCrashDump(const QString &package, const TransferWatch &watch)
{
    SFtpClient client(watch);
    if (client.Connect(services().programServer) != SFtpClient::NoFailure)
        return -1;
    return client.UploadFile(package, "/CRASHDUMP/" + ExtractFileName(package)) == SFtpClient::NoFailure ? 1 : -2;
}
