#include "foundation/filelinks.h"

#include "foundation/files.h"
#include "foundation/folders.h"
#include "foundation/user.h"
#include "foundation/xml.h"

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
