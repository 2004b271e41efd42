#include "platform/flush.h"

#include <QFile>

#include <cerrno>

#include <fcntl.h>
#include <unistd.h>

namespace platform {

namespace {

class Opened {
public:
    Opened(const QString &path, int mode)
        : handle(::open(QFile::encodeName(path).constData(), O_CLOEXEC | mode))
    {
    }
    ~Opened()
    {
        if (handle >= 0)
            ::close(handle);
    }
    Opened(const Opened &) = delete;
    Opened &operator=(const Opened &) = delete;

    const int handle;
};

} // namespace

// Some file systems have no such thing.
static int resultOf(int flushed)
{
    return flushed == 0 || errno == EINVAL || errno == ENOTSUP ? 0 : errno;
}

void beginFlush(const QString &file)
{
    const Opened opened(file, O_RDONLY);
    if (opened.handle >= 0)
        ::sync_file_range(opened.handle, 0, 0, SYNC_FILE_RANGE_WRITE);
}

int flushFile(const QString &file)
{
    // A share flushes only what is open for writing; a file that nobody may write is on a disk that doesn't mind.
    if (const Opened writing(file, O_WRONLY); writing.handle >= 0)
        return resultOf(::fdatasync(writing.handle));
    const Opened opened(file, O_RDONLY);
    return opened.handle < 0 ? errno : resultOf(::fdatasync(opened.handle));
}

int flushFolder(const QString &folder)
{
    const Opened opened(folder, O_RDONLY | O_DIRECTORY);
    // One that this user may write into but not read can't be asked.
    return opened.handle < 0 ? (errno == EACCES ? 0 : errno) : resultOf(::fsync(opened.handle));
}

} // namespace platform
