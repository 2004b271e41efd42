// The downloads from one map server, for the whole program. Everybody who wants tiles places an order; the orders take
// turns on a few connections, what several of them want is fetched once, and what fails is tried again after a pause
// that doubles each time. Threads exist only while there is an order.
#pragma once

#include "map/tiles/layers.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

class HttpSession;

struct Download {
    enum Result { Arrived, Failed, NoConnection };

    QString name; // the same for whoever wants the same
    // Runs on one of the queue's threads.
    std::function<Result(HttpSession &, const std::atomic<int> &stop)> run;
};

class DownloadQueue {
public:
    struct Order {
        std::vector<Download> downloads; // the most urgent first
        bool oneAtATime = false;         // also with what the owner's former orders have started
        // After each success, on the queue's thread; it must be quick and leave the queue alone.
        std::function<void()> arrived = {};
    };
    struct Outstanding {
        int downloads = 0;
        int failures = 0; // of the one that has failed least often
        // Whether the server was found when it was last looked for, and whether that has lasted too long for a hiccup.
        bool hasConnection = true;
        bool isUnreachable = false;
    };

    explicit DownloadQueue(int connections);
    // Stops the orders that are left, as when the program is ended from outside with a map open.
    ~DownloadQueue();
    static DownloadQueue &of(MapServer server);
    static std::chrono::milliseconds pauseAfter(int failures);

    // Takes the place of the owner's former order, whose running downloads may finish.
    void place(const void *owner, Order order);
    // Stops what nobody else wants. The owner hears nothing more afterwards.
    void withdraw(const void *owner);
    Outstanding outstanding(const void *owner) const;

private:
    using Clock = std::chrono::steady_clock;
    struct Entry;
    using Entries = std::vector<std::shared_ptr<Entry>>;
    struct Customer {
        const void *owner;
        Entries wanted = {};
        Entries started = {};
        bool oneAtATime = false;
        std::function<void()> arrived = {};
        Clock::time_point lastContact = Clock::now();
        int vainAttempts = 0; // to connect since then
    };

    void work(std::stop_token dismissed);
    std::shared_ptr<Entry> takeNext(Clock::time_point &nextChance);
    void finish(const std::shared_ptr<Entry> &entry, Download::Result result);
    void dropUnwanted(bool evenRunning);

    const int connections;
    mutable std::mutex mutex;
    std::condition_variable changed;
    std::list<Customer> customers; // whose turn it is comes first
    std::map<QString, std::shared_ptr<Entry>> entries;
    int running = 0;
    std::vector<std::jthread> workers; // last, so that they end first
};
