#include "valuation/open/newfolder.h"

#include "foundation/files.h"
#include "foundation/user.h"
#include "foundation/wholefolder.h"
#include "platform/account.h"
#include "platform/platform.h"

#include <QDir>
#include <QFileInfo>

#include <cerrno>

bool createValuationFolder(PosudekHead &head, const QString &folder)
{
    const int code = makeWholeFolder(folder, [&](const QString &unfinished) {
        return saveIfChanged(head, QString("%1/%2.xml").arg(unfinished).arg(head.id)) ? 0 : ECANCELED;
    });
    if (code && code != ECANCELED)
        reportUnwritten(folder, platform::errorText(code));
    return !code;
}

bool createWorkFolder(const QString &folder)
{
    const QString shared = QFileInfo(folder).path();
    if (CreateFolderPath(QFileInfo(shared).path()) == 0 && platform::makePrivateFolder(shared)
        && platform::makePrivateFolder(folder))
        return true;
    user::error("Dočasný adresář nelze použít:\r\n\r\n" + QDir::toNativeSeparators(folder), "Chyba");
    return false;
}
