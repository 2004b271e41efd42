// A link on a thread of its own. Nothing ends a statement while the server is silent, but whoever is stopped goes on
// without its answer.
#pragma once

#include "portfolio/sqllink.h"

#include <atomic>
#include <functional>
#include <future>
#include <memory>
#include <thread>

class SeparateLink : public SqlLink {
public:
    SeparateLink(decltype(&createSqlLink) create, const std::atomic<int> &stop);
    ~SeparateLink() override;

    // Both fail once stopped. The link is then of no more use.
    std::optional<SqlFailure> open(const QString &connectionString) override;
    std::optional<SqlFailure> select(const QString &statement, SqlRows &rows) override;

private:
    using Call = std::function<std::optional<SqlFailure>(SqlLink &)>;
    std::optional<SqlFailure> run(const Call &call);

    struct Calls;
    const std::shared_ptr<Calls> calls;
    const std::atomic<int> &stop;
    std::thread thread;
    std::future<void> end; // of the thread
};
