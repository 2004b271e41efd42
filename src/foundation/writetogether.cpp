#include "foundation/writetogether.h"

#include "foundation/failure.h"
#include "foundation/files.h"
#include "foundation/parallel.h"
#include "platform/flush.h"
#include "platform/platform.h"

#include <QDirIterator>
#include <QFileInfo>

#include <atomic>

static thread_local WriteTogether *current = nullptr;

static constexpr int mostAtOnce = 8; // a disk confirms several at a time

static QString folderOf(const QString &path)
{
    return QFileInfo(path).absolutePath();
}

// ---- flushing

int flushFile(const QString &path)
{
    return platform::flushFile(path);
}

int flushFolder(const QString &path)
{
    return platform::flushFolder(path);
}

// The first failure among several, or 0.
static int flushEach(const QStringList &paths, int (*flush)(const QString &path))
{
    std::vector<int> errors(std::size_t(paths.size()));
    inParallel(
        errors.size(), [&](std::size_t index) { errors[index] = flush(paths[qsizetype(index)]); }, mostAtOnce);
    const auto failure = std::ranges::find_if(errors, std::identity());
    return failure == errors.end() ? 0 : *failure;
}

// The disk hears of all files before anybody waits for the first: it then writes them in one go.
static int flushFiles(const QStringList &paths)
{
    if (paths.size() > 1)
        std::ranges::for_each(paths, platform::beginFlush);
    return flushEach(paths, flushFile);
}

int flushTree(const QString &path)
{
    QStringList files, folders = {path};
    QDirIterator entries(path, QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot,
                         QDirIterator::Subdirectories);
    while (entries.hasNext())
        if (const QFileInfo entry = entries.nextFileInfo(); !entry.isSymLink())
            (entry.isDir() ? folders : files) += entry.filePath();
    const int code = flushFiles(files);
    return code ? code : flushEach(folders, flushFolder);
}

// ---- writing together

WriteTogether::WriteTogether()
    : before(std::exchange(current, this))
{
}

WriteTogether::~WriteTogether()
{
    current = before;
    finish();
}

WriteTogether::Helper::Helper(WriteTogether &together)
    : before(std::exchange(current, &together))
{
}

WriteTogether::Helper::~Helper()
{
    current = before;
}

bool WriteTogether::finish(QString *error)
{
    const QMutexLocker lock(&mutex);
    const QHash<QString, QString> written = std::exchange(files, {});
    const QStringList targets = written.keys();
    std::atomic<int> code = flushFiles(written.values());
    const auto place = [&](std::size_t index) {
        const QString &target = targets[qsizetype(index)], unfinished = written[target];
        if (const int failure = code ? code.load() : replaceFile(unfinished, target)) {
            QFile::remove(unfinished);
            code = failure;
        }
    };
    inParallel(std::size_t(targets.size()), place, mostAtOnce);

    QStringList folders;
    for (const QString &target : targets)
        folders += folderOf(target);
    folders.removeDuplicates();
    if (!code)
        code = flushEach(folders, flushFolder);
    return code == 0 || fail(error, platform::errorText(code));
}

int putInPlace(const QString &unfinished, const QString &target)
{
    if (current) {
        const QMutexLocker lock(&current->mutex);
        if (const QString former = std::exchange(current->files[target], unfinished); !former.isEmpty())
            QFile::remove(former);
        return 0;
    }
    int code = flushFile(unfinished);
    if (!code)
        code = replaceFile(unfinished, target);
    if (code)
        QFile::remove(unfinished);
    return code ? code : flushFolder(folderOf(target));
}
