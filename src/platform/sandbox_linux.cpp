#include "platform/sandbox.h"

#include <cerrno>

#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

// Only trying tells: kernels, security modules and containers each have their own way to forbid it.
static bool hasUserNamespaces()
{
    const pid_t child = fork();
    if (child == 0)
        _exit(unshare(CLONE_NEWUSER | CLONE_NEWPID | CLONE_NEWNET) == 0 ? 0 : 1);
    int status = -1;
    while (child > 0 && waitpid(child, &status, 0) < 0 && errno == EINTR) {
    }
    return status == 0;
}

platform::Sandbox platform::browserSandbox()
{
    if (geteuid() == 0)
        return Sandbox::NotForAdministrator;
    return hasUserNamespaces() ? Sandbox::Available : Sandbox::Forbidden;
}
