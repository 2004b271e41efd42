#include "server/update/programupdate.h"

#include "foundation/crypto/crypto.h"
#include "foundation/failure.h"
#include "foundation/folders.h"
#include "foundation/net/services.h"
#include "foundation/net/sftp.h"
#include "platform/installer.h"
#include "server/update/releasekey.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QFileInfo>
#include <QRegularExpression>
#include <QStandardPaths>

// ---- the server

static QString ofChannel(const QString &name)
{
    return QString("/UPDATE/%1/%2").arg(services().updateChannel).arg(name);
}

static int failed(const SFtpClient &client, QString *error, ServerAnswer answer)
{
    QString why;
    client.FormatErrorText(why);
    return fail(error, why, int(answer));
}

static bool connect(SFtpClient &client)
{
    return client.Connect(services().programServer) == SFtpClient::NoFailure;
}

// ---- versions

// "1.53" is 1.53.0. Nothing when not even the first number can be read.
static QVersionNumber versionIn(const QString &text)
{
    const QVersionNumber read = QVersionNumber::fromString(text.trimmed());
    return read.isNull() ? read : QVersionNumber(read.majorVersion(), read.minorVersion(), read.microVersion());
}

QVersionNumber runningVersion()
{
    return versionIn(QCoreApplication::applicationVersion());
}

int CheckForUpdate(QVersionNumber &offered, const TransferWatch &watch, QString *error)
{
    SFtpClient client(watch);
    if (!connect(client))
        return failed(client, error, NoConnection);
    QByteArray text;
    if (client.ReadFile(ofChannel("ver.txt"), text) != 0)
        return failed(client, error, NotRead);
    offered = versionIn(QString::fromUtf8(text));
    if (offered.isNull())
        return fail(error, "Server neuvádí číslo verze programu (ver.txt).", int(NotRead));
    return offered == runningVersion() ? UpToDate : HasUpdate;
}

// ---- set-ups

static QByteArray hashOf(const QString &path)
{
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    return file.open(QIODevice::ReadOnly) && hash.addData(&file) ? hash.result() : QByteArray();
}

bool DownloadedSetup::isUnchanged() const
{
    return !sha256.isEmpty() && hashOf(path) == sha256;
}

// The hash that a set-up must have according to its release; nothing when it must not be started at all.
static QByteArray promisedHash(const QByteArray &release, const QByteArray &signature, const QVersionNumber &version,
                               QString *error)
{
    static const QRegularExpression form(
        R"(\Achannel=(\d+)\nversion=(.+)\narchitecture=(.+)\nsha256=([0-9a-fA-F]{64})\n?\z)");
    if (!crypto::isSignedBy(releaseKey(), release, signature))
        return fail(error, "Aktualizace není podepsána výrobcem programu.", QByteArray());
    const auto parts = form.match(QString::fromUtf8(release));
    if (versionIn(parts.captured(2)) != version)
        return fail(error, "Server má podepsanou aktualizaci jiné verze, než kterou nabídl. Zkuste to znovu později.",
                    QByteArray());
    if (parts.captured(1) != QString::number(services().updateChannel))
        return fail(error, QString("Aktualizace je určena pro jiný kanál (%1).").arg(parts.captured(1)), QByteArray());
    if (parts.captured(3) != QSysInfo::buildCpuArchitecture())
        return fail(error, QString("Aktualizace je pro jiný druh počítače (%1).").arg(parts.captured(3)), QByteArray());
    return QByteArray::fromHex(parts.captured(4).toLatin1());
}

static QString downloadFolder()
{
    const QString downloads = QStandardPaths::writableLocation(QStandardPaths::DownloadLocation);
    return QFileInfo(downloads).isDir() ? downloads : folders().own;
}

QString obstacleToUpdates()
{
    return releaseKey().isEmpty()
               ? "Tato kopie programu neobsahuje klíč výrobce, a nemůže proto ověřit, že aktualizace "
                 "pochází od něj."
               : QString();
}

int DownloadUpdateSetup(const QVersionNumber &agreed, DownloadedSetup &setup, const TransferWatch &watch,
                        QString *error)
{
    if (const QString obstacle = obstacleToUpdates(); !obstacle.isEmpty())
        return fail(error, obstacle, int(NotRead));
    SFtpClient client(watch);
    if (!connect(client))
        return failed(client, error, NoConnection);
    // First what is small: a set-up that doesn't fit costs no long download.
    QByteArray release, signature;
    if (client.ReadFile(ofChannel("MerixCORE_setup.release"), release) != 0
        || client.ReadFile(ofChannel("MerixCORE_setup.release.sig"), signature) != 0)
        return failed(client, error, NotRead);
    const QByteArray hash = promisedHash(release, signature, agreed, error);
    if (hash.isEmpty())
        return NotRead;

    const QString name = "MerixCORE_setup" + platform::packageExtension();
    const DownloadedSetup downloaded = {downloadFolder() + '/' + name, release, signature, hash, agreed};
    QFile::remove(downloaded.path); // a link there would lead to another file, which the download replaced
    if (client.DownloadFile(downloaded.path, ofChannel(name)) != 0)
        return failed(client, error, NotRead);
    if (!downloaded.isUnchanged()) {
        QFile::remove(downloaded.path);
        return fail(error, "Stažená aktualizace je poškozená, nebo není ta, kterou výrobce podepsal.", int(NotRead));
    }
    setup = downloaded;
    return Downloaded;
}

// ---- other files

int DownloadServerFile(const QString &name, const QString &folder, QString &path, const TransferWatch &watch,
                       QString *error)
{
    SFtpClient client(watch);
    if (!connect(client))
        return failed(client, error, NoConnection);
    const QString local = folder + '/' + name;
    if (client.DownloadFile(local, "/UPDATE/" + name) != 0)
        return failed(client, error, NotRead);
    path = local;
    return Downloaded;
}
