#include "foundation/net/http.h"

#include "foundation/net/transfer.h"

#include <QBuffer>
#include <QSaveFile>
#include <QUrl>

// The status of the answer that the device received, or 0.
static int request(Transfer &transfer, const QString &url, QIODevice &target)
{
    transfer.set(CURLOPT_URL, QUrl(url).toEncoded().constData());
    transfer.set(CURLOPT_PROTOCOLS_STR, "http,https");
    transfer.set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    transfer.set(CURLOPT_FOLLOWLOCATION, 1L);
    transfer.set(CURLOPT_MAXREDIRS, 10L);
    transfer.set(CURLOPT_ACCEPT_ENCODING, "");
    transfer.set(CURLOPT_USERAGENT, "MerixCORE"); // some sites answer nobody without a name
    transfer.setDevices(&target);
    return transfer.run() == CURLE_OK ? int(transfer.get<long>(CURLINFO_RESPONSE_CODE)) : 0;
}

static constexpr int connectSeconds = 30, idleSeconds = 60;

static HttpReply receive(Transfer &transfer, const QString &url)
{
    QBuffer answer;
    answer.open(QIODevice::WriteOnly);
    const int status = request(transfer, url, answer);
    if (status == 0)
        return {.error = transfer.errorText()};
    return {.status = status, .body = answer.data()};
}

HttpReply httpGet(const QString &url)
{
    Transfer transfer(connectSeconds, idleSeconds);
    return receive(transfer, url);
}

int HttpGetString(const QString &url, QString &text)
{
    const HttpReply reply = httpGet(url);
    text = QString::fromUtf8(reply.body);
    if (reply.status == 0)
        return -1;
    return reply.status / 100 == 2 ? 0 : reply.status;
}

int HttpDownloadFile(const QString &url, const QString &path)
{
    Transfer transfer(connectSeconds, idleSeconds);
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        return -1;
    const int status = request(transfer, url, file);
    if (status == 0 || !file.flush() || !file.commit())
        return -1;
    return status == 200 ? 0 : status;
}

HttpReply httpPostJson(const QString &url, const QByteArray &json)
{
    Transfer transfer(connectSeconds, idleSeconds);
    curl_slist *headers = curl_slist_append(nullptr, "Content-Type: application/json");
    transfer.set(CURLOPT_HTTPHEADER, headers);
    transfer.set(CURLOPT_POSTFIELDS, json.constData());
    transfer.set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(json.size()));
    HttpReply reply = receive(transfer, url);
    curl_slist_free_all(headers);
    return reply;
}
