#include "foundation/notices.h"

#include <QCoreApplication>
#include <QPointer>
#include <QScopedValueRollback>

#include <array>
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

void post(Notice notice, const NoticeData &data)
{
    QMetaObject::invokeMethod(
        QCoreApplication::instance(), [=] { send(notice, data); }, Qt::QueuedConnection);
}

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
