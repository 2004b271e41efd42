#include "foundation/changedfiles.h"

#include "foundation/files.h"
#include "foundation/parallel.h"

bool ChangedFiles::save(OnFailure onFailure)
{
    const auto write = [this](std::size_t index) {
        File &file = files[index];
        *file.changed = !writeFileSafely(file.path, ownFileBytes(*file.type, file.record, file.root), &file.error);
    };
    constexpr int mostWriters = 8;
    inParallel(files.size(), write, mostWriters);

    constexpr qsizetype mostNames = 10;
    QStringList unwritten;
    QString error;
    for (const File &file : files) {
        if (!*file.changed)
            continue;
        unwritten += file.path;
        error = file.error;
    }
    files.clear();
    if (unwritten.isEmpty() || onFailure == OnFailure::KeepSilent)
        return unwritten.isEmpty();
    const qsizetype more = unwritten.size() - mostNames;
    if (more > 0)
        unwritten = unwritten.first(mostNames) << QString("(a další, celkem %1)").arg(more + mostNames);
    reportUnwritten(unwritten.join("\r\n"), error);
    return false;
}
