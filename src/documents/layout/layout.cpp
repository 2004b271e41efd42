#include "documents/layout/layout.h"

#include "foundation/files.h"
#include "platform/platform.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#include <QUrl>

namespace layout {

static QString helperPath()
{
    const QString path = platform::programFolder() + "/MerixLayout";
    return QFileInfo::exists(path) ? path : path + ".exe";
}

bool isAvailable()
{
    return !platform::officeFolder().isEmpty() && QFileInfo::exists(helperPath());
}

// A profile that says which version it was last used by spares LibreOffice seconds of trying out the graphics card.
static bool writeProfile(const QString &folder)
{
    static const QByteArray settings =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
        "<oor:items xmlns:oor=\"http://openoffice.org/2001/registry\">"
        "<item oor:path=\"/org.openoffice.Setup/Product\"><prop oor:name=\"ooSetupLastVersion\" oor:op=\"fuse\">"
        "<value>99</value></prop></item>"
        "<item oor:path=\"/org.openoffice.Setup/L10N\"><prop oor:name=\"ooSetupSystemLocale\" oor:op=\"fuse\">"
        "<value>cs-CZ</value></prop></item>"
        "</oor:items>\n";
    return QDir().mkpath(folder + "/user") && writeFileSafely(folder + "/user/registrymodifications.xcu", settings);
}

static QString urlOf(const QString &path)
{
    return QString::fromLatin1(QUrl::fromLocalFile(path).toEncoded());
}

static bool run(const QStringList &arguments, const QString &folder, const Limits &limits, QString *error)
{
    QProcess process;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("TMPDIR", folder);           // what it leaves behind goes with the folder
    environment.insert("SAL_USE_VCLPLUGIN", "svp"); // needs no screen
    process.setProcessEnvironment(environment);
    process.start(helperPath(), arguments);
    if (!process.waitForStarted()) {
        *error = process.errorString();
        return false;
    }
    const QDeadlineTimer deadline(limits.patience);
    while (!process.waitForFinished(100) && process.state() != QProcess::NotRunning) {
        const bool stopped = limits.stop && *limits.stop;
        if (!stopped && !deadline.hasExpired())
            continue;
        process.kill();
        process.waitForFinished();
        *error = stopped ? "Sazba stránek byla přerušena." : "LibreOffice neodpovídá, sazba stránek byla ukončena.";
        return false;
    }
    if (process.exitStatus() == QProcess::CrashExit)
        *error = "LibreOffice při sazbě stránek havaroval.";
    else if (process.exitCode() != 0)
        *error = QString::fromUtf8(process.readAllStandardError()).trimmed().section('\n', -1);
    else
        return true;
    return false;
}

QByteArray layOut(Result result, const QByteArray &document, const QString &name, QString *error, const Limits &limits)
{
    const QTemporaryDir folder(GetTempFolder() + "/MerixCORE-XXXXXX");
    const QString source = folder.filePath(QFileInfo(name).fileName());
    const QString target = folder.filePath("vysledek");
    if (!folder.isValid() || !writeProfile(folder.filePath("profil")) || !writeFileSafely(source, document, error)) {
        if (error->isEmpty())
            *error = "Do dočasné složky nelze zapisovat.";
        return {};
    }
    static constexpr const char *tasks[] = {"contents", "pdf", "pdfa"};
    const QStringList arguments = {tasks[int(result)], platform::officeFolder(), urlOf(folder.filePath("profil")),
                                   urlOf(source), urlOf(target)};
    if (!run(arguments, folder.path(), limits, error))
        return {};
    QByteArray bytes;
    if (ReadFileBytes(target, bytes) != 0 || bytes.isEmpty())
        *error = "LibreOffice nevytvořil výsledek.";
    return bytes;
}

} // namespace layout
