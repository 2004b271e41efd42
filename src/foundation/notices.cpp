#include "foundation/notices.h"

#include <QCoreApplication>
#include <QHash>
#include <QMutex>
#include <QPointer>
#include <QScopedValueRollback>

#include <array>
#include <utility>
#include <vector>

namespace notices {

struct Registered {
    QPointer<QObject> owner;
    Receiver receiver;
};

struct Channel {
    std::vector<Registered> receivers;
    bool busy = false;
};

static Channel &channel(Notice notice)
{
    static std::array<Channel, size_t(Notice::Count)> channels;
    return channels[size_t(notice)];
}

void receive(Notice notice, QObject *owner, Receiver receiver)
{
    channel(notice).receivers.push_back({owner, std::move(receiver)});
}

// ---- those that wait

namespace {

struct Posted {
    Notice notice;
    NoticeData data;

    bool operator==(const Posted &) const = default;
};

size_t qHash(const Posted &posted, size_t seed = 0)
{
    return qHashMulti(seed, int(posted.notice), posted.data.property, posted.data.number);
}

// Each post is an event of its own, so that notices keep their place among all else that was put off.
QMutex waitingMutex;
QHash<Posted, int> waiting; // how many events are on their way

int holds = 0;
std::vector<Posted> held;

} // namespace

static bool isLastOfItsLike(const Posted &posted)
{
    const QMutexLocker lock(&waitingMutex);
    return --waiting[posted] == 0 && waiting.remove(posted);
}

static void deliver(const Posted &posted)
{
    if (!isLastOfItsLike(posted))
        return;
    if (holds > 0)
        held.push_back(posted);
    else
        send(posted.notice, posted.data);
}

void post(Notice notice, const NoticeData &data)
{
    const Posted posted{notice, data};
    const QMutexLocker lock(&waitingMutex);
    ++waiting[posted];
    QMetaObject::invokeMethod(
        QCoreApplication::instance(), [posted] { deliver(posted); }, Qt::QueuedConnection);
}

static bool areWaiting()
{
    const QMutexLocker lock(&waitingMutex);
    return !waiting.isEmpty();
}

// All else that was put off keeps its place among them. A notice may lead to further ones, which Qt leaves for the next
// round; should they never end, the program still goes on.
void deliverPosted()
{
    constexpr int mostRounds = 10;
    for (int round = 0; round < mostRounds && areWaiting(); ++round)
        QCoreApplication::sendPostedEvents();
}

Hold::Hold()
{
    ++holds;
}

Hold::~Hold()
{
    if (--holds == 0)
        for (const Posted &posted : std::exchange(held, {}))
            post(posted.notice, posted.data);
}

// ---- telling

void send(Notice notice, const NoticeData &data)
{
    Channel &to = channel(notice);
    if (to.busy)
        return;
    const QScopedValueRollback busy(to.busy, true);
    // A receiver may open or close windows, and with them other receivers.
    const std::vector<Registered> present = to.receivers;
    for (const Registered &registered : present)
        if (registered.owner)
            registered.receiver(data);
    std::erase_if(to.receivers, [](const Registered &registered) { return registered.owner.isNull(); });
}

} // namespace notices
