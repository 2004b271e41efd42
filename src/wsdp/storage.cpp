#include "wsdp/storage.h"

#include "foundation/files.h"
#include "foundation/folders.h"

#include <QDir>
#include <QTemporaryFile>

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
    // A full disk may still create a file, but takes no content.
    QTemporaryFile probe(path + "/zkouska-XXXXXX.tmp");
    const QByteArray content(64 << 10, 0);
    if (CreateFolderPath(path) == 0 && probe.open() && probe.write(content) == content.size() && probe.flush())
        return {};
    return "Do adresáře nelze zapisovat:\r\n" + QDir::toNativeSeparators(path);
}
