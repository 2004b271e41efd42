#include "portfolio/separatelink.h"

#include <QSemaphore>

// What both threads share. The link's may outlive the other one's interest in it.
struct SeparateLink::Calls {
    QSemaphore made, answered;
    Call call;
    std::optional<SqlFailure> failure;
    std::atomic<bool> ended = false;
};

SeparateLink::SeparateLink(decltype(&createSqlLink) create, const std::atomic<int> &stop)
    : calls(std::make_shared<Calls>())
    , stop(stop)
{
    std::packaged_task<void()> work([create, calls = calls] {
        const std::unique_ptr<SqlLink> link(create());
        for (calls->made.acquire(); !calls->ended; calls->made.acquire()) {
            calls->failure = calls->call(*link);
            calls->answered.release();
        }
    });
    end = work.get_future();
    thread = std::thread(std::move(work));
}

SeparateLink::~SeparateLink()
{
    constexpr auto longestWait = std::chrono::seconds(1);
    calls->ended = true;
    calls->made.release();
    if (end.wait_for(longestWait) == std::future_status::ready)
        thread.join();
    else
        thread.detach(); // the server is silent, and must not hold the program
}

std::optional<SqlFailure> SeparateLink::run(const Call &call)
{
    constexpr int glance = 50; // ms
    calls->call = call;
    calls->made.release();
    while (!calls->answered.tryAcquire(1, glance))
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
