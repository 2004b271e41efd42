#include "foundation/parallel.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <thread>
#include <vector>

void inParallel(std::size_t count, const std::function<void(std::size_t)> &work, int mostThreads)
{
    std::atomic<std::size_t> next = 0;
    std::atomic_flag hasFailed;
    std::exception_ptr failure;
    const auto takeTurns = [&] {
        try {
            for (std::size_t index = next++; index < count; index = next++)
                work(index);
        } catch (...) {
            next = count;
            if (!hasFailed.test_and_set())
                failure = std::current_exception();
        }
    };
    {
        std::vector<std::jthread> others;
        for (std::size_t threads = 1; threads < std::min(count, std::size_t(mostThreads)); ++threads)
            others.emplace_back(takeTurns);
        takeTurns();
    }
    if (failure)
        std::rethrow_exception(failure);
}
