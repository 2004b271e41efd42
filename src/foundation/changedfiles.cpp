#include "foundation/changedfiles.h"

#include "foundation/files.h"
#include "foundation/heldfolder.h"
#include "foundation/parallel.h"
#include "foundation/writetogether.h"

#include <QFileInfo>

// A record can differ from its file in less than the file tells, such as the third decimal of a price.
static bool holdsAlready(const QString &path, const QByteArray &bytes)
{
    const QFileInfo file(path);
    QByteArray present;
    return file.isFile() && file.size() == bytes.size() && ReadFileBytes(path, present) == 0 && present == bytes;
}

void ChangedFiles::moveTo(const QString &folder, const QString &former)
{
    for (File &file : files)
        file.path = folder + file.path.mid(former.size());
}

bool ChangedFiles::save(OnFailure onFailure)
{
    if (const WriteRefusal refusal = files.empty() ? WriteRefusal() : refusalToWrite(files.front().path)) {
        if (!refusal.isTold && onFailure == OnFailure::Tell)
            reportUnwritten(files.front().path, refusal.why);
        files.clear();
        return false;
    }
    WriteTogether together;
    const auto write = [&](std::size_t index) {
        const WriteTogether::Helper helper(together);
        const AskedToWrite asked;
        File &file = files[index];
        const QByteArray bytes = ownFileBytes(*file.type, file.record, file.root);
        *file.changed = !holdsAlready(file.path, bytes) && !writeFileSafely(file.path, bytes, &file.error);
    };
    constexpr int mostWriters = 8;
    inParallel(files.size(), write, mostWriters);
    if (QString failure; !together.finish(&failure))
        for (File &file : files) { // those that are in their places come out as they are the next time
            *file.changed = true;
            file.error = failure;
        }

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
