#include "map/tiles/downloadqueue.h"

#include "foundation/net/http.h"

using namespace std::chrono_literals;

struct DownloadQueue::Entry {
    Download download;
    int customers = 0; // that want it
    int failures = 0;
    Clock::time_point notBefore = {};
    Clock::time_point begun = {};
    bool running = false;
    std::atomic<int> stop = 0;
};

DownloadQueue::DownloadQueue(int connections)
    : connections(connections)
{
}

DownloadQueue::~DownloadQueue()
{
    const std::lock_guard lock(mutex);
    customers.clear();
    for (const auto &named : entries)
        named.second->stop = 1;
    for (std::jthread &worker : workers)
        worker.request_stop();
    changed.notify_all();
}

DownloadQueue &DownloadQueue::of(MapServer server)
{
    // OpenStreetMap's terms allow two connections. A download of floods or noise is a picture of up to 64 MB, or four.
    static DownloadQueue openStreetMap(2), officeMaps(16), officeCadastre(16), flood(4), noise(2);
    switch (server) {
    case MapServer::OpenStreetMap: return openStreetMap;
    case MapServer::OfficeMaps: return officeMaps;
    case MapServer::OfficeCadastre: return officeCadastre;
    case MapServer::Flood: return flood;
    case MapServer::Noise: break;
    }
    return noise;
}

std::chrono::milliseconds DownloadQueue::pauseAfter(int failures)
{
    constexpr std::chrono::milliseconds first = 100ms, longest = 30s;
    std::chrono::milliseconds pause = first;
    while (--failures > 0 && pause < longest)
        pause *= 2;
    return std::min(pause, longest);
}

void DownloadQueue::place(const void *owner, Order order)
{
    const std::lock_guard lock(mutex);
    auto customer = std::ranges::find(customers, owner, &Customer::owner);
    if (customer == customers.end())
        customer = customers.insert(customers.begin(), {owner});
    const Entries before = std::exchange(customer->wanted, {});
    for (Download &download : order.downloads) {
        std::shared_ptr<Entry> &entry = entries[download.name];
        if (!entry)
            entry = std::make_shared<Entry>(std::move(download));
        // A report must not give up, or wait, because a window failed at this tile before the network came back.
        if (entry->failures > 0 && std::ranges::find(before, entry) == before.end()) {
            entry->failures = 0;
            entry->notBefore = {};
        }
        ++entry->customers;
        customer->wanted.push_back(entry);
    }
    for (const auto &entry : before)
        --entry->customers;
    customer->oneAtATime = order.oneAtATime;
    customer->arrived = std::move(order.arrived);
    dropUnwanted(false);

    while (workers.size() < std::min<size_t>(connections, entries.size()))
        workers.emplace_back([this](std::stop_token dismissed) { work(dismissed); });
    changed.notify_all();
}

void DownloadQueue::withdraw(const void *owner)
{
    std::vector<std::jthread> dismissed; // joined once the lock is released
    const std::lock_guard lock(mutex);
    const auto customer = std::ranges::find(customers, owner, &Customer::owner);
    if (customer == customers.end())
        return;
    for (const auto &entry : customer->wanted)
        --entry->customers;
    customers.erase(customer);
    dropUnwanted(true);
    if (customers.empty())
        dismissed.swap(workers);
    for (std::jthread &worker : dismissed)
        worker.request_stop();
    changed.notify_all();
}

DownloadQueue::Outstanding DownloadQueue::outstanding(const void *owner) const
{
    const std::lock_guard lock(mutex);
    const auto customer = std::ranges::find(customers, owner, &Customer::owner);
    if (customer == customers.end() || customer->wanted.empty())
        return {};
    // A busy server lets some wait for their connection while it serves the others.
    constexpr Clock::duration longestHiccup = 5s;
    return {int(customer->wanted.size()), std::ranges::min(customer->wanted, {}, &Entry::failures)->failures,
            customer->vainAttempts == 0,
            customer->vainAttempts >= connections && Clock::now() - customer->lastContact > longestHiccup};
}

void DownloadQueue::dropUnwanted(bool evenRunning)
{
    std::erase_if(entries, [evenRunning](const auto &named) {
        Entry &entry = *named.second;
        if (entry.customers == 0 && evenRunning)
            entry.stop = 1;
        return entry.customers == 0 && !entry.running;
    });
}

void DownloadQueue::work(std::stop_token dismissed)
{
    HttpSession session;
    std::unique_lock lock(mutex);
    while (!dismissed.stop_requested()) {
        Clock::time_point nextChance = Clock::now() + 1h;
        const std::shared_ptr<Entry> entry = takeNext(nextChance);
        if (!entry) {
            changed.wait_until(lock, nextChance);
            continue;
        }
        lock.unlock();
        const Download::Result result = entry->download.run(session, entry->stop);
        lock.lock();
        finish(entry, result);
    }
}

std::shared_ptr<DownloadQueue::Entry> DownloadQueue::takeNext(Clock::time_point &nextChance)
{
    // Dismissed workers may still hold connections while new ones begin.
    if (running >= connections)
        return {};
    const Clock::time_point now = Clock::now();
    for (auto customer = customers.begin(); customer != customers.end(); ++customer) {
        if (customer->oneAtATime && !customer->started.empty())
            continue;
        // What has failed less often goes first, so that a few bad tiles can't hold up the others.
        std::shared_ptr<Entry> next;
        for (const auto &entry : customer->wanted) {
            if (entry->running)
                continue;
            if (entry->notBefore > now)
                nextChance = std::min(nextChance, entry->notBefore);
            else if (!next || entry->failures < next->failures)
                next = entry;
        }
        if (!next)
            continue;
        next->running = true;
        next->begun = now;
        ++running;
        customer->started.push_back(next);
        customers.splice(customers.end(), customers, customer);
        return next;
    }
    return {};
}

void DownloadQueue::finish(const std::shared_ptr<Entry> &entry, Download::Result result)
{
    const bool succeeded = result == Download::Arrived;
    entry->running = false;
    --running;
    const bool stopped = entry->stop.exchange(0);
    if (!succeeded && !stopped)
        entry->notBefore = Clock::now() + pauseAfter(++entry->failures);
    for (Customer &customer : customers) {
        if (result != Download::NoConnection) {
            customer.lastContact = Clock::now();
            customer.vainAttempts = 0;
        } else if (!stopped && entry->begun >= customer.lastContact) {
            ++customer.vainAttempts;
        }
        const bool started = std::erase(customer.started, entry);
        if (succeeded && (std::erase(customer.wanted, entry) || started) && customer.arrived)
            customer.arrived();
    }
    if (succeeded || entry->customers == 0)
        entries.erase(entry->download.name);
    changed.notify_all();
}
