#include "wsdp/storage.h"

#include "foundation/files.h"
#include "foundation/folders.h"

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
    return path.isEmpty() ? "Adresář KN není nastaven." : prepareFolder(path);
}
