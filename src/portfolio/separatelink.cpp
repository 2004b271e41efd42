#include "portfolio/separatelink.h"

#include <condition_variable>
#include <mutex>

// What both threads share. The link's may outlive the other one's interest in it.
struct SeparateLink::Calls {
    std::mutex mutex;
    std::condition_variable changed;
    Call next;
    std::optional<SqlFailure> failure;
    bool isAnswered = false, isOver = false;

    void answerAll(SqlLink &link);
};

void SeparateLink::Calls::answerAll(SqlLink &link)
{
    std::unique_lock lock(mutex);
    while (true) {
        changed.wait(lock, [this] { return next || isOver; });
        if (isOver)
            return;
        const Call call = std::exchange(next, {});
        lock.unlock();
        const std::optional<SqlFailure> result = call(link);
        lock.lock();
        failure = result;
        isAnswered = true;
        changed.notify_all();
    }
}

SeparateLink::SeparateLink(decltype(&createSqlLink) create, const std::atomic<int> &stop)
    : calls(std::make_shared<Calls>())
    , stop(stop)
{
    std::packaged_task<void()> work([create, calls = calls] {
        const std::unique_ptr<SqlLink> link(create());
        calls->answerAll(*link);
    });
    end = work.get_future();
    thread = std::thread(std::move(work));
}

SeparateLink::~SeparateLink()
{
    {
        const std::lock_guard lock(calls->mutex);
        calls->isOver = true;
        calls->changed.notify_all();
    }
    constexpr auto longestWait = std::chrono::seconds(1);
    if (end.wait_for(longestWait) == std::future_status::ready)
        thread.join();
    else
        thread.detach(); // the server is silent, and must not hold the program
}

std::optional<SqlFailure> SeparateLink::run(const Call &call)
{
    constexpr auto glance = std::chrono::milliseconds(50);
    std::unique_lock lock(calls->mutex);
    calls->next = call;
    calls->isAnswered = false;
    calls->changed.notify_all();
    while (!calls->changed.wait_for(lock, glance, [this] { return calls->isAnswered; }))
        if (stop)
            return SqlFailure{"Načítání bylo zastaveno."};
    return calls->failure;
}

std::optional<SqlFailure> SeparateLink::open(const QString &connectionString)
{
    return run([connectionString](SqlLink &link) { return link.open(connectionString); });
}

std::optional<SqlFailure> SeparateLink::select(const QString &statement, SqlRows &rows)
{
    const auto answer = std::make_shared<SqlRows>(std::move(rows));
    auto failure = run([statement, answer](SqlLink &link) { return link.select(statement, *answer); });
    if (!failure)
        rows = std::move(*answer);
    return failure;
}
