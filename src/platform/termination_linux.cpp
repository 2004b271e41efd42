#include "platform/termination.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <csignal>

#include <fcntl.h>
#include <unistd.h>

namespace platform {

// A signal may come in the midst of anything, where writing into a pipe is about all that is allowed.
static int ends[2] = {-1, -1};

static void tellOfSignal(int)
{
    [[maybe_unused]] const ssize_t written = ::write(ends[1], "", 1);
}

void onTermination(std::function<void()> action)
{
    if (::pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0)
        return;
    auto *notifier = new QSocketNotifier(ends[0], QSocketNotifier::Read, QCoreApplication::instance());
    QObject::connect(notifier, &QSocketNotifier::activated, notifier, [action = std::move(action)] {
        char received[16];
        while (::read(ends[0], received, sizeof received) > 0) {
        }
        action();
    });
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        struct sigaction handling = {};
        sigaction(signal, nullptr, &handling);
        if (handling.sa_handler == SIG_IGN) // as whoever started the program wants it
            continue;
        handling = {};
        handling.sa_handler = tellOfSignal;
        handling.sa_flags = SA_RESTART;
        sigaction(signal, &handling, nullptr);
    }
}

} // namespace platform
