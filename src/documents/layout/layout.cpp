#include "documents/layout/layout.h"

#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/scratchfolder.h"
#include "platform/platform.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QProcess>
#include <QStorageInfo>
#include <QUrl>

namespace layout {

static QString helperPath()
{
    const QString path = platform::programFolder() + "/MerixLayout";
    return QFileInfo::exists(path) ? path : path + ".exe";
}

QString obstacle()
{
    if (!platform::officeFolder().isEmpty() && QFileInfo::exists(helperPath()))
        return {};
    return "Na počítači chybí LibreOffice, které počítá stránky a vytváří PDF.";
}

// A profile that says which version it was last used by spares LibreOffice seconds of trying out the graphics card. It also
// draws each loaded document for a screen that nobody sees, which without the pictures takes half as long.
static bool writeProfile(const QString &folder)
{
    static const QByteArray settings =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
        "<oor:items xmlns:oor=\"http://openoffice.org/2001/registry\">"
        "<item oor:path=\"/org.openoffice.Setup/Product\"><prop oor:name=\"ooSetupLastVersion\" oor:op=\"fuse\">"
        "<value>99</value></prop></item>"
        "<item oor:path=\"/org.openoffice.Setup/L10N\"><prop oor:name=\"ooSetupSystemLocale\" oor:op=\"fuse\">"
        "<value>cs-CZ</value></prop></item>"
        "<item oor:path=\"/org.openoffice.Office.Writer/Content/Display\"><prop oor:name=\"GraphicObject\" "
        "oor:op=\"fuse\">"
        "<value>false</value></prop></item>"
        "</oor:items>\n";
    return QDir().mkpath(folder + "/user") && writeFileSafely(folder + "/user/registrymodifications.xcu", settings);
}

static QByteArray urlOf(const QString &path)
{
    return QUrl::fromLocalFile(path).toEncoded();
}

namespace {

// A running LibreOffice. It belongs to the thread that has started it.
class Office {
public:
    Office();
    ~Office();

    // LibreOffice keeps some memory of each document.
    bool isFresh() const { return documents < 200; }
    QByteArray layOut(const char *task, const QByteArray &document, const QString &name, QString *error,
                      const Limits &limits);

private:
    bool isRunning() const { return process.state() != QProcess::NotRunning; }
    void end();
    QString run(const QByteArray &task, const Limits &limits);
    QString answer();

    const ScratchFolder folder;
    QProcess process;
    int documents = 0; // so far
};

Office::Office()
{
    if (!folder.isValid() || !writeProfile(folder.filePath("profil")))
        return;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("TMPDIR", folder.path());    // what it leaves behind goes with the folder
    environment.insert("SAL_USE_VCLPLUGIN", "svp"); // needs no screen
    process.setProcessEnvironment(environment);
    process.setStandardErrorFile(QProcess::nullDevice());
    process.start(helperPath(), {platform::officeFolder(), urlOf(folder.filePath("profil"))});
    process.waitForStarted();
}

Office::~Office()
{
    end();
}

void Office::end()
{
    process.kill();
    process.waitForFinished();
}

// The helper's answer to the last task, once it is there. LibreOffice may print lines of its own.
QString Office::answer()
{
    while (process.canReadLine())
        if (const QString line = QString::fromUtf8(process.readLine()).trimmed();
            line == "done" || line.startsWith("failed: "))
            return line;
    return {};
}

// Empty when it is done, otherwise why it isn't.
QString Office::run(const QByteArray &task, const Limits &limits)
{
    process.write(task + '\n');
    const QDeadlineTimer deadline(limits.patience);
    do {
        process.waitForReadyRead(int(std::min<qint64>(deadline.remainingTime(), 100)));
        if (const QString text = answer(); !text.isEmpty())
            return text == "done" ? QString() : text.section(' ', 1);
        const bool stopped = limits.stop && *limits.stop;
        if (!stopped && !deadline.hasExpired())
            continue;
        end();
        return stopped ? "Sazba stránek byla přerušena." : "LibreOffice neodpovídá, sazba stránek byla ukončena.";
    } while (isRunning());
    return "LibreOffice při sazbě stránek havaroval.";
}

QByteArray Office::layOut(const char *task, const QByteArray &document, const QString &name, QString *error,
                          const Limits &limits)
{
    const QTemporaryDir place(folder.filePath("XXXXXX"));
    const QString source = place.filePath(QFileInfo(name).fileName()), target = place.filePath("vysledek");
    if (!place.isValid() || !writeFileSafely(source, document, error))
        return fail(error, error->isEmpty() ? "Do dočasné složky nelze zapisovat." : *error, QByteArray());
    if (!isRunning())
        return fail(error, process.errorString(), QByteArray());
    ++documents;
    *error = run(QByteArray(task) + ' ' + urlOf(source) + ' ' + urlOf(target), limits);
    QByteArray bytes;
    if (error->isEmpty() && (ReadFileBytes(target, bytes) != 0 || bytes.isEmpty()))
        *error = "LibreOffice nevytvořil výsledek.";
    return bytes;
}

// LibreOffice then ends in one way or another, and never says why.
bool isTemporaryDiskFull(qsizetype document)
{
    constexpr qint64 roomForProfile = 20 << 20;
    const QStorageInfo disk(GetTempFolder());
    return disk.isValid() && disk.bytesAvailable() < roomForProfile + 3 * document;
}

std::atomic<int> keepers = 0;
thread_local std::unique_ptr<Office> kept;

} // namespace

KeepRunning::KeepRunning()
{
    ++keepers;
}

KeepRunning::~KeepRunning()
{
    --keepers;
    kept.reset();
}

QByteArray layOut(Result result, const QByteArray &document, const QString &name, QString *error, const Limits &limits)
{
    static constexpr const char *tasks[] = {"contents", "pdf", "pdfa", "updated-pdf", "updated-pdfa"};
    std::unique_ptr<Office> office = kept ? std::move(kept) : std::make_unique<Office>();
    const QByteArray bytes = office->layOut(tasks[int(result)], document, name, error, limits);
    const bool isStopped = limits.stop && *limits.stop;
    if (!error->isEmpty() && !isStopped && isTemporaryDiskFull(document.size()))
        *error = "Na disku s dočasnými soubory není dost místa:\r\n" + QDir::toNativeSeparators(GetTempFolder());
    if (keepers > 0 && error->isEmpty() && office->isFresh())
        kept = std::move(office);
    return bytes;
}

} // namespace layout
