#include "wsdp/storage.h"

#include "foundation/files.h"
#include "foundation/folders.h"

#include <QDir>

static const char *folderName(WsdpKind kind)
{
    switch (kind) {
    case WsdpKind::Sheet:
    case WsdpKind::SheetPdf: return "LV";
    case WsdpKind::Overview: return "PV";
    case WsdpKind::Prices: return "CENY";
    case WsdpKind::Deed: return "LISTINY";
    case WsdpKind::Other: break;
    }
    return "_SESTAVY";
}

QString WsdpStorage::folder(WsdpKind kind) const
{
    if (folders().kn.isEmpty())
        return {};
    return existingPath(folders().kn + '/' + folderName(kind) + (trial ? "_NA_ZKOUSKU" : ""));
}

QString WsdpStorage::prepare(WsdpKind kind) const
{
    const QString path = folder(kind);
    if (path.isEmpty())
        return "Adresář KN není nastaven.";
    // The program's start makes it. If it has gone since, so has its disk, and nobody would find what is saved meanwhile.
    if (!QFileInfo(folders().kn).isDir())
        return "Adresář KN není dostupný:\r\n" + QDir::toNativeSeparators(folders().kn);
    return prepareFolder(path);
}
