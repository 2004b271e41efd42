#include "foundation/net/transfer.h"

#include <QElapsedTimer>
#include <QIODevice>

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

Transfer::Transfer(int connectSeconds, int idleSeconds)
    : idleSeconds(idleSeconds)
{
    static const CURLcode prepared = curl_global_init(CURL_GLOBAL_DEFAULT);
    Q_UNUSED(prepared);
    easy = curl_easy_init();
    connections = curl_multi_init();
    set(CURLOPT_ERRORBUFFER, details);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, long(connectSeconds));
    set(CURLOPT_WRITEFUNCTION, receiveInto);
    set(CURLOPT_READFUNCTION, sendFrom);
    set(CURLOPT_XFERINFOFUNCTION, report);
    set(CURLOPT_NOPROGRESS, 0L);
    setDevices(nullptr);
}

Transfer::~Transfer()
{
    curl_easy_cleanup(easy);
    curl_multi_cleanup(connections);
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
    curl_multi_remove_handle(connections, easy);
    return result;
}

CURLcode Transfer::untilDone(const std::atomic<int> *stop)
{
    QElapsedTimer silence; // of the server, whatever it was asked
    silence.start();
    for (int unfinished = 1;;) {
        curl_multi_perform(connections, &unfinished);
        if (!unfinished)
            break;
        if (stop && *stop != 0)
            return CURLE_ABORTED_BY_CALLBACK;
        if (silence.hasExpired(idleSeconds * 1000))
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
