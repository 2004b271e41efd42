#include "platform/documentlock.h"

#include "platform/platform.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

namespace platform {

namespace {

// What a lock file tells, in its order.
enum Entry { FullName, Account, Computer, Since };

} // namespace

// Commas within them are escaped.
static QStringList entriesOf(const QString &lock)
{
    QStringList entries = {{}};
    bool isEscaped = false;
    for (const QChar &letter : lock) {
        if (!isEscaped && letter == ',')
            entries += QString();
        else if (isEscaped || letter != '\\')
            entries.last() += letter;
        isEscaped = !isEscaped && letter == '\\';
    }
    return entries;
}

static QString holderOf(const QStringList &entries)
{
    if (entries.size() <= Since)
        return {};
    QStringList parts = {entries[FullName].isEmpty() ? entries[Account] : entries[FullName],
                         entries[Computer].isEmpty() ? QString() : "počítač " + entries[Computer], entries[Since]};
    parts.removeAll({});
    return parts.join(", ");
}

// Some name the computer with its domain.
static bool isThisComputer(const QString &name)
{
    const auto plain = [](const QString &full) { return full.section('.', 0, 0).toLower(); };
    return !name.isEmpty() && plain(name) == plain(computerInfo().computer);
}

static bool isLeftBehind(const QStringList &entries)
{
    return entries.size() > Since && isThisComputer(entries[Computer]) && entries[Account] == computerInfo().user
           && !isOfficeRunning();
}

QString DocumentLock::explanation() const
{
    return "Má ho otevřený: " + (holder.isEmpty() ? "neznámý uživatel" : holder)
           + "\r\nPokud už ho nikdo otevřený nemá, smažte zámek, který po něm zůstal:\r\n"
           + QDir::toNativeSeparators(path);
}

std::optional<DocumentLock> lockOf(const QString &document)
{
    const QFileInfo info(document);
    QFile lock(info.path() + "/.~lock." + info.fileName() + "#");
    if (!lock.exists())
        return {};
    constexpr int longest = 4096;
    const QStringList entries =
        lock.open(QIODevice::ReadOnly) ? entriesOf(QString::fromUtf8(lock.read(longest))) : QStringList();
    if (isLeftBehind(entries))
        return {};
    return DocumentLock{lock.fileName(), holderOf(entries)};
}

bool isDocumentLock(const QString &fileName)
{
    return fileName.startsWith(".~lock.") && fileName.endsWith('#');
}

} // namespace platform
