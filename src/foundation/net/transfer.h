// One way of talking to any server: time-outs, stopping, progress and errors are the same for all of them.
// Only the sources of this folder include it.
#pragma once

#include "foundation/net/watch.h"

#include <QString>

#include <curl/curl.h>

#include <set>

class QIODevice;

class Transfer {
public:
    Transfer();
    ~Transfer();
    Transfer(const Transfer &) = delete;
    Transfer &operator=(const Transfer &) = delete;

    template <class Value> CURLcode set(CURLoption option, Value value)
    {
        return curl_easy_setopt(easy, option, value);
    }
    void set(CURLoption option, const QString &text) { set(option, text.toUtf8().constData()); }
    template <class Value> Value get(CURLINFO info) const
    {
        Value value = {};
        curl_easy_getinfo(easy, info, &value);
        return value;
    }

    // A server that doesn't answer for so long is given up, before and after the connection stands.
    void setPatience(int connectSeconds, int idleSeconds);
    // Where the answer goes and what is sent; null for neither.
    void setDevices(QIODevice *target, QIODevice *source = nullptr);

    // Connections stay open from one run to the next.
    CURLcode run(const TransferWatch &watch = {});
    // Why the last run failed.
    QString errorText() const;

private:
    CURLcode untilDone(const std::atomic<int> *stop);
    void cutConnections();

    CURL *easy;
    CURLM *connections;
    qint64 idleMilliseconds = 0;
    std::set<curl_socket_t> sockets; // the open ones
    CURLcode result = CURLE_OK;
    char details[CURL_ERROR_SIZE] = {};
};
