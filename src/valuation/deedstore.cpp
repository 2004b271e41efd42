#include "valuation/deedstore.h"

#include "foundation/files.h"
#include "foundation/number.h"

void ListinyStore::Scan(bool force)
{
    if (scanned && !force)
        return;
    paths.clear();
    ids.clear();
    if (!root.isEmpty())
        WalkFolderMatching(root, "*.pdf", [this](const QString &name, const QString &subfolder) {
            paths += subfolder.isEmpty() ? name : subfolder + '/' + name;
            ids.push_back(uint64FromXml(name.toUtf8().constData()));
        });
    scanned = true;
}

QStringList ListinyStore::FindByRizeni(const QString &rizeni) const
{
    return paths.filter('_' + QString(rizeni).replace('/', '_'));
}
