#include "foundation/filelinks.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/user.h"
#include "foundation/xml.h"
#include "platform/listing.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QMutex>

bool isUsersOwn(const QString &path)
{
    const QString &own = folders().own;
    return !own.isEmpty() && path.startsWith(own + '/');
}

// Each kind has a root element of its own.
static QByteArray kindOf(const QByteArray &content)
{
    XmlDocument document;
    return document.parse(content) ? document.root().tag() : QByteArray();
}

bool holdsSameKind(const QString &path, const QByteArray &content)
{
    const QByteArray kind = kindOf(content);
    QByteArray present;
    return !kind.isEmpty() && QFileInfo(path).isFile() && ReadFileBytes(path, present) == 0 && kindOf(present) == kind;
}

// A share by sshfs may neither follow a link that leads out of it nor tell where it leads.
static constexpr char untold[] = "(neznámo kam)";

QString targetOfLink(const QString &path)
{
    const QFileInfo file(path);
    if (!file.isSymLink())
        return {};
    const QString target = file.symLinkTarget();
    return target.isEmpty() ? untold : target;
}

// Where it leads in the end; empty where nothing lies there.
static QString finalTarget(const QString &link)
{
    const QFileInfo file(link);
    return file.symLinkTarget().isEmpty() ? untold : file.canonicalFilePath();
}

static QMutex mutex;
static QStringList replaced;

static void tellReplaced()
{
    QMutexLocker lock(&mutex);
    const QStringList links = std::exchange(replaced, {});
    lock.unlock();
    user::warn(
        "Na místě těchto souborů byly odkazy, které vedou jinam. Program je nahradil novými soubory; co za odkazy "
        "leží, nezměnil:\r\n\r\n"
            + links.join("\r\n"),
        "Odkazy místo souborů");
}

void tellReplacedLink(const QString &link, const QString &target)
{
    const QMutexLocker lock(&mutex);
    replaced += QDir::toNativeSeparators(link) + " -> " + QDir::toNativeSeparators(target);
    if (replaced.size() == 1 && qApp)
        QMetaObject::invokeMethod(qApp, tellReplaced, Qt::QueuedConnection);
}

static void findLinksOut(const QString &root, const QString &realRoot, const QString &below, QStringList &found)
{
    for (const platform::Entry &entry : platform::entriesOf(root + '/' + below)) {
        const QString name = below + entry.name;
        if (entry.kind == platform::Entry::Folder)
            findLinksOut(root, realRoot, name + '/', found);
        else if (entry.kind == platform::Entry::Link)
            if (const QString target = finalTarget(root + '/' + name);
                !target.isEmpty() && !target.startsWith(realRoot + '/'))
                found += name;
    }
}

QStringList linksLeadingOut(const QString &folder)
{
    QStringList found;
    findLinksOut(folder, QFileInfo(folder).canonicalFilePath(), {}, found);
    found.sort();
    return found;
}

QString namesOfLinks(const QString &folder, const QStringList &links)
{
    constexpr qsizetype mostNames = 10;
    QStringList names;
    for (const QString &link : links.first(std::min(links.size(), mostNames)))
        names += QDir::toNativeSeparators(link + " -> " + finalTarget(folder + '/' + link));
    if (links.size() > mostNames)
        names += QString("(a další, celkem %1)").arg(links.size());
    return names.join("\r\n");
}

bool mayTakeAlong(const QString &folder, const QStringList &links, const QString &otherwise)
{
    return links.isEmpty()
           || user::confirmCautiously("V ocenění jsou odkazy na soubory a adresáře, které leží jinde:\r\n\r\n"
                                          + namesOfLinks(folder, links) + "\r\n\r\nVzít jejich obsah s sebou ?\r\n\r\n("
                                          + otherwise + ")",
                                      "Soubory mimo ocenění", user::Icon::Warning);
}
