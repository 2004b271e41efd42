#include "foundation/net/transfer.h"

#include "platform/platform.h"

#include <QElapsedTimer>
#include <QIODevice>

#include <mutex>

static size_t receiveInto(char *bytes, size_t, size_t count, void *device)
{
    if (!device)
        return count;
    const qint64 written = static_cast<QIODevice *>(device)->write(bytes, qint64(count));
    return written < 0 ? 0 : size_t(written);
}

static size_t sendFrom(char *bytes, size_t, size_t count, void *device)
{
    const qint64 read = device ? static_cast<QIODevice *>(device)->read(bytes, qint64(count)) : 0;
    return read < 0 ? CURL_READFUNC_ABORT : size_t(read);
}

static int report(void *watch, curl_off_t downTotal, curl_off_t down, curl_off_t upTotal, curl_off_t up)
{
    const auto *running = static_cast<const std::pair<const TransferWatch *, CURL *> *>(watch);
    const curl_off_t total = downTotal + upTotal;
    if (running->first->progress && total > 0) {
        curl_off_t rate = 0;
        curl_easy_getinfo(running->second, downTotal > 0 ? CURLINFO_SPEED_DOWNLOAD_T : CURLINFO_SPEED_UPLOAD_T, &rate);
        running->first->progress(int((down + up) * 100 / total), rate);
    }
    return 0;
}

using Sockets = std::set<curl_socket_t>;

static int socketOpened(void *sockets, curl_socket_t socket, curlsocktype)
{
    static_cast<Sockets *>(sockets)->insert(socket);
    return CURL_SOCKOPT_OK;
}

static int closeSocket(void *sockets, curl_socket_t socket)
{
    static_cast<Sockets *>(sockets)->erase(socket);
    return platform::closeSocket(socket);
}

Transfer::Transfer()
{
    static std::once_flag prepared;
    std::call_once(prepared, [] {
        platform::ignoreBrokenConnections();
        curl_global_init(CURL_GLOBAL_DEFAULT);
    });
    easy = curl_easy_init();
    connections = curl_multi_init();
    set(CURLOPT_ERRORBUFFER, details);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_WRITEFUNCTION, receiveInto);
    set(CURLOPT_READFUNCTION, sendFrom);
    set(CURLOPT_XFERINFOFUNCTION, report);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_QUICK_EXIT, 1L); // doesn't wait for a name server either
    set(CURLOPT_SOCKOPTDATA, &sockets);
    set(CURLOPT_SOCKOPTFUNCTION, socketOpened);
    set(CURLOPT_CLOSESOCKETDATA, &sockets);
    set(CURLOPT_CLOSESOCKETFUNCTION, closeSocket);
    setDevices(nullptr);
}

Transfer::~Transfer()
{
    cutConnections();
    curl_easy_cleanup(easy);
    curl_multi_cleanup(connections);
}

void Transfer::setPatience(int connectSeconds, int idleSeconds)
{
    set(CURLOPT_CONNECTTIMEOUT, long(connectSeconds));
    idleMilliseconds = idleSeconds * qint64(1000);
}

void Transfer::setDevices(QIODevice *target, QIODevice *source)
{
    set(CURLOPT_WRITEDATA, target);
    set(CURLOPT_READDATA, source);
}

CURLcode Transfer::run(const TransferWatch &watch)
{
    const std::pair running(&watch, easy);
    set(CURLOPT_XFERINFODATA, &running);
    details[0] = 0;
    curl_multi_add_handle(connections, easy);
    result = untilDone(watch.stop);
    if (result == CURLE_ABORTED_BY_CALLBACK || result == CURLE_OPERATION_TIMEDOUT)
        cutConnections();
    curl_multi_remove_handle(connections, easy);
    return result;
}

// Libraries take leave of a server politely and wait for its answer, which may never come.
void Transfer::cutConnections()
{
    for (const curl_socket_t socket : sockets)
        platform::cutSocket(socket);
}

CURLcode Transfer::untilDone(const std::atomic<int> *stop)
{
    QElapsedTimer silence; // of the server, whatever it was asked
    silence.start();
    for (int unfinished = 1;;) {
        if (stop && *stop != 0)
            return CURLE_ABORTED_BY_CALLBACK;
        curl_multi_perform(connections, &unfinished);
        if (!unfinished)
            break;
        if (silence.hasExpired(idleMilliseconds))
            return CURLE_OPERATION_TIMEDOUT;
        int active = 0;
        curl_multi_poll(connections, nullptr, 0, 100, &active);
        if (active)
            silence.start();
    }
    int left = 0;
    return curl_multi_info_read(connections, &left)->data.result;
}

QString Transfer::errorText() const
{
    return QString::fromUtf8(details[0] ? details : curl_easy_strerror(result));
}
