// A full disk: no file can grow beyond 1000 bytes while it lives.
#pragma once

#include <csignal>
#include <sys/resource.h>

class FullDisk {
public:
    FullDisk()
    {
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit small{1000, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &before);
        std::signal(SIGXFSZ, signalBefore);
    }

private:
    rlimit before;
    void (*signalBefore)(int) = std::signal(SIGXFSZ, SIG_IGN);
};
