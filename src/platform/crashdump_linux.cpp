#include "platform/crashdump.h"

#include <QFile>

#include <atomic>
#include <csignal>
#include <cstring>
#include <memory>
#include <type_traits>

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <pthread.h>
#include <sys/mman.h>
#include <unistd.h>
#include <unwind.h>

// ---- the handler; it may call only what POSIX allows there, so nothing that allocates or waits for a lock

namespace {

constexpr int crashes[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};

// Made beforehand. They are never freed, since a program can crash until its very end.
const char *dumpPath, *dumpHeading;

bool write(int file, const char *text)
{
    const auto length = ssize_t(std::strlen(text));
    return ::write(file, text, std::size_t(length)) == length;
}

void copy(int file, const char *source)
{
    const int from = open(source, O_RDONLY | O_CLOEXEC);
    char part[4096];
    for (ssize_t size = 0; (size = read(from, part, sizeof part)) > 0;)
        if (::write(file, part, std::size_t(size)) != size)
            break;
    close(from);
}

struct Functions {
    static constexpr int most = 100;
    void *places[most];
    int count = 0;
};

_Unwind_Reason_Code addFunction(_Unwind_Context *context, void *data)
{
    auto &functions = *static_cast<Functions *>(data);
    int isInterrupted = 0;
    const _Unwind_Ptr place = _Unwind_GetIPInfo(context, &isInterrupted);
    // Where the others will go on may already belong to the next function.
    functions.places[functions.count++] = reinterpret_cast<void *>(isInterrupted ? place : place - 1);
    return functions.count < Functions::most ? _URC_NO_REASON : _URC_END_OF_STACK;
}

void handleCrash(int number)
{
    // What crashes in work on all cores does so in all their threads. The first one tells, the others wait for the end.
    static std::atomic_flag isTold;
    while (isTold.test_and_set())
        pause();
    alarm(10); // ends the program if it is too damaged even for this

    constexpr int skipped = 2; // this function, and the system's way into it
    Functions functions;
    _Unwind_Backtrace(addFunction, &functions); // backtrace() would have to load a library first

    const int file = open(dumpPath, O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    write(file, dumpHeading);
    write(file, sigdescr_np(number));
    write(file, "\n\n");
    if (functions.count > skipped)
        backtrace_symbols_fd(functions.places + skipped, functions.count - skipped, file);
    write(file, "\n");
    copy(file, "/proc/self/maps");
    write(file, "\n");
    close(file);
    std::signal(number, SIG_DFL);
    std::raise(number); // takes effect on return
}

} // namespace

// ---- the stack that the handler runs on, since a thread may crash because its own is full

namespace {

class SpareStack {
public:
    SpareStack()
        : memory(mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0))
    {
        const stack_t spare = {.ss_sp = memory, .ss_flags = 0, .ss_size = size};
        if (memory != MAP_FAILED)
            sigaltstack(&spare, &before);
    }
    ~SpareStack()
    {
        if (memory == MAP_FAILED)
            return;
        sigaltstack(&before, nullptr);
        munmap(memory, size);
    }
    SpareStack(const SpareStack &) = delete;
    SpareStack &operator=(const SpareStack &) = delete;

private:
    static constexpr std::size_t size = 64 << 10; // the system provides it only when it is used
    void *memory;
    stack_t before = {};
};

struct ThreadStart {
    void *(*run)(void *);
    void *argument;
};

void *runWithSpareStack(void *data)
{
    const ThreadStart start = *std::unique_ptr<ThreadStart>(static_cast<ThreadStart *>(data));
    const SpareStack stack;
    return start.run(start.argument);
}

} // namespace

// The sanitizers' own, which must know of each thread. Null without them.
extern "C" [[gnu::weak]] decltype(pthread_create) __interceptor_pthread_create;

// Every thread begins here, those of Qt and of other libraries too: they find the program's functions before the
// system's.
extern "C" int pthread_create(pthread_t *thread, const pthread_attr_t *attributes, void *(*run)(void *),
                              void *argument) noexcept
{
    static const auto create = __interceptor_pthread_create
                                   ? __interceptor_pthread_create
                                   : reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    auto start = std::make_unique<ThreadStart>(run, argument);
    const int error = create(thread, attributes, runWithSpareStack, start.get());
    if (error == 0)
        start.release();
    return error;
}

void platform::leaveCrashDump(const QString &path, const QString &heading)
{
    dumpPath = qstrdup(QFile::encodeName(path).constData());
    dumpHeading = qstrdup((heading + '\n').toUtf8().constData());
    static const SpareStack ofThisThread;

    struct sigaction handler = {};
    handler.sa_handler = handleCrash;
    handler.sa_flags = SA_ONSTACK;
    for (const int crash : crashes)
        sigaddset(&handler.sa_mask, crash); // a crash of the handler ends the program at once
    for (const int crash : crashes)
        sigaction(crash, &handler, nullptr);
}
