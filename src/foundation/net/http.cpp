#include "foundation/net/http.h"

#include "foundation/net/transfer.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QMutex>
#include <QUrl>

static constexpr int mostRedirects = 10;

namespace {

// Takes an answer as it is unpacked, and fails as soon as it would grow beyond its limit.
class LimitedBuffer : public QBuffer {
public:
    explicit LimitedBuffer(qint64 limit)
        : limit(limit)
    {
        open(WriteOnly);
    }

protected:
    qint64 writeData(const char *bytes, qint64 count) override
    {
        return size() + count > limit ? -1 : QBuffer::writeData(bytes, count);
    }

private:
    qint64 limit;
};

using Headers = std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)>;

} // namespace

// ---- whom we trust

static QMutex authoritiesMutex;
static QByteArray authorities;

void httpTrustAuthority(const QByteArray &certificate)
{
    const QMutexLocker lock(&authoritiesMutex);
    if (!authorities.contains(certificate))
        authorities += certificate + '\n';
}

static void setAuthorities(Transfer &transfer)
{
    const QMutexLocker lock(&authoritiesMutex);
    if (authorities.isEmpty())
        return;
    curl_blob blob{authorities.data(), size_t(authorities.size()), CURL_BLOB_COPY};
    transfer.set(CURLOPT_CAINFO_BLOB, &blob);
}

// ---- one request

static Headers headersOf(const HttpRequest &request)
{
    QByteArrayList lines = request.headers;
    if (!request.contentType.isEmpty())
        lines += "Content-Type: " + request.contentType;
    lines += "Expect:"; // a server that refuses to announce a body would be asked a second time
    curl_slist *list = nullptr;
    for (QByteArray &line : lines) // a line end within a value would begin another header
        list = curl_slist_append(list, line.replace('\r', ' ').replace('\n', ' ').constData());
    return {list, curl_slist_free_all};
}

// The library sends a request again when a kept connection turns out dead, or when HTTP/2 refuses its stream. A POST
// gives it neither chance.
static void setMethod(Transfer &transfer, const std::optional<QByteArray> &body)
{
    transfer.set(CURLOPT_FRESH_CONNECT, long(body.has_value()));
    transfer.set(CURLOPT_FORBID_REUSE, long(body.has_value()));
    transfer.set(CURLOPT_HTTP_VERSION, long(body ? CURL_HTTP_VERSION_1_1 : CURL_HTTP_VERSION_NONE));
    if (body) {
        transfer.set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body->size()));
        transfer.set(CURLOPT_POSTFIELDS, body->constData());
    } else
        transfer.set(CURLOPT_HTTPGET, 1L);
}

static QString reasonOf(CURLcode result, const Transfer &transfer)
{
    const auto withDetails = [&](const QString &reason) { return reason + " (" + transfer.errorText() + ")"; };
    switch (result) {
    case CURLE_ABORTED_BY_CALLBACK: return "Přenos byl přerušen.";
    case CURLE_WRITE_ERROR: return "Odpověď serveru je příliš velká.";
    case CURLE_OPERATION_TIMEDOUT: return "Server neodpověděl včas.";
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT: return withDetails("K serveru se nelze připojit.");
    case CURLE_PEER_FAILED_VERIFICATION: return withDetails("Certifikát serveru nelze ověřit.");
    default: return withDetails("Spojení se serverem selhalo.");
    }
}

// Called when the connection stands, with its certificate checked, and the first byte of the request is to leave.
static int noteSending(void *reply, char *, char *, int, int)
{
    static_cast<HttpReply *>(reply)->outcome = HttpReply::AnswerLost;
    return CURL_PREREQFUNC_OK;
}

// One question and its answer, which may be a redirect.
static HttpReply exchange(Transfer &transfer, const HttpRequest &request, const QByteArray &url,
                          const QDeadlineTimer &deadline)
{
    HttpReply reply;
    LimitedBuffer answer(request.sizeLimit);
    transfer.set(CURLOPT_URL, url.constData());
    transfer.set(CURLOPT_TIMEOUT_MS, long(std::max<qint64>(deadline.remainingTime(), 1)));
    transfer.set(CURLOPT_PREREQDATA, &reply);
    transfer.setDevices(&answer);
    if (const CURLcode result = transfer.run(request.watch); result != CURLE_OK) {
        reply.error = reasonOf(result, transfer);
        return reply;
    }
    const QByteArray contentType = transfer.get<const char *>(CURLINFO_CONTENT_TYPE);
    return {.outcome = HttpReply::Answered,
            .status = int(transfer.get<long>(CURLINFO_RESPONSE_CODE)),
            .contentType = contentType.split(';').first().trimmed().toLower(),
            .body = answer.data()};
}

// ---- redirects

static bool mayBeRedirected(const HttpRequest &request)
{
    const auto isLogin = [](const QByteArray &header) { return header.toLower().startsWith("authorization:"); };
    return request.followRedirects && !request.body && QUrl(request.url).userInfo().isEmpty()
           && std::ranges::none_of(request.headers, isLogin);
}

static bool isAsSafe(const QByteArray &next, const QByteArray &present)
{
    const auto isPlain = [](const QByteArray &url) { return url.toLower().startsWith("http://"); };
    return next.toLower().startsWith("https://") || (isPlain(next) && isPlain(present));
}

// ---- what callers use

HttpSession::HttpSession()
    : transfer(std::make_unique<Transfer>())
{
    transfer->set(CURLOPT_PROTOCOLS_STR, "http,https");
    transfer->set(CURLOPT_ACCEPT_ENCODING, "");
    transfer->set(CURLOPT_PREREQFUNCTION, noteSending);
}

HttpSession::~HttpSession() = default;

HttpReply HttpSession::fetch(const HttpRequest &request)
{
    const Headers headers = headersOf(request);
    transfer->set(CURLOPT_HTTPHEADER, headers.get());
    transfer->set(CURLOPT_USERAGENT, request.userAgent.isEmpty() ? "MerixCORE/" + QCoreApplication::applicationVersion()
                                                                 : request.userAgent);
    transfer->setPatience(request.connectSeconds, request.idleSeconds);
    setAuthorities(*transfer);
    setMethod(*transfer, request.body);

    const QDeadlineTimer deadline(std::chrono::seconds(request.totalSeconds));
    QByteArray url = QUrl(request.url).toEncoded();
    HttpReply reply = exchange(*transfer, request, url, deadline);
    for (int left = mayBeRedirected(request) ? mostRedirects : 0; left > 0 && reply.status / 100 == 3; --left) {
        const QByteArray next = transfer->get<const char *>(CURLINFO_REDIRECT_URL);
        if (!isAsSafe(next, url))
            break;
        url = next;
        reply = exchange(*transfer, request, url, deadline);
        if (reply.outcome == HttpReply::NotSent) // the first server has seen the request
            reply.outcome = HttpReply::AnswerLost;
    }
    return reply;
}

HttpReply httpFetch(const HttpRequest &request)
{
    return HttpSession().fetch(request);
}
