#include "uncalled/comparablemap.h"

void StartComparableMapRender(const AnalyzaItem &item, const ComparableLook &look, const QString &path,
                              QObject *receiver, BackgroundMap::Done done)
{
    auto *drawing = receiver->findChild<QObject *>(path, Qt::FindDirectChildrenOnly);
    if (!drawing) {
        drawing = new BackgroundMap(receiver);
        drawing->setObjectName(path);
    }
    static_cast<BackgroundMap *>(drawing)->draw(comparableMap(item, look), path, std::move(done));
}
