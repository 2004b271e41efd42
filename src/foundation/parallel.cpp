#include "foundation/parallel.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <thread>
#include <vector>

void inParallel(std::size_t count, const std::function<void(std::size_t)> &work, int mostThreads)
{
    // Of thousands a thread takes several at once, or else it would mostly wait for its turn.
    const std::size_t turn = std::clamp<std::size_t>(count / 500, 1, 16);
    std::atomic<std::size_t> next = 0;
    std::atomic_flag hasFailed;
    std::exception_ptr failure;
    const auto takeTurns = [&] {
        try {
            for (std::size_t first; (first = next.fetch_add(turn)) < count;)
                for (std::size_t index = first; index < std::min(first + turn, count); ++index)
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
