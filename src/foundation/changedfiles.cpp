#include "foundation/changedfiles.h"

#include "foundation/files.h"

#include <atomic>
#include <thread>

bool ChangedFiles::save(OnFailure onFailure)
{
    std::atomic<std::size_t> next = 0;
    const auto writeFiles = [&] {
        for (std::size_t i = next++; i < files.size(); i = next++) {
            File &file = files[i];
            *file.changed = !writeFileSafely(file.path, ownFileBytes(*file.type, file.record, file.root), &file.error);
        }
    };
    {
        constexpr std::size_t mostWriters = 8;
        std::vector<std::jthread> helpers;
        for (std::size_t i = 1; i < std::min(files.size(), mostWriters); ++i)
            helpers.emplace_back(writeFiles);
        writeFiles();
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
