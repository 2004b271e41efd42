// Requests to web servers. Only http and https are spoken, and certificates are always checked.
//
//     const HttpReply page = httpFetch({.url = address, .watch = {&job.abortRequest()}});
//     if (page.ok()) read(page.body);
//
//     const HttpReply order = httpFetch({.url = address, .body = xml, .contentType = "text/xml"});
//     if (order.outcome == HttpReply::AnswerLost) ...   // the server may have acted: don't simply ask again
//
// Every call waits for its answer, so it belongs into a job or a worker, never on the user-interface thread.
#pragma once

#include "foundation/net/watch.h"

#include <QByteArrayList>
#include <QString>

#include <memory>
#include <optional>

class Transfer;

struct HttpRequest {
    QString url;
    // With a body the request is a POST. It is sent once at most: never repeated and never redirected.
    std::optional<QByteArray> body;
    QByteArray contentType; // of the body
    QByteArrayList headers; // such as "Accept: image/png"
    QString userAgent;      // empty: "MerixCORE/" and the program's version

    // A redirect that isn't followed is the answer. None is followed from https to http, or with a password in the
    // address or an "Authorization" header; switch this off when a secret stands anywhere else.
    bool followRedirects = true;

    qint64 sizeLimit = 32 << 20; // of the answer, unpacked
    int connectSeconds = 30;
    int idleSeconds = 60;   // of the server's silence
    int totalSeconds = 300; // with all redirects
    TransferWatch watch;
};

struct HttpReply {
    enum Outcome {
        NotSent,    // the server has seen nothing: no connection, a bad certificate, stopped in time
        AnswerLost, // the request may have arrived, but its answer was cut, too slow, too large or not waited for
        Answered,
    };
    Outcome outcome = NotSent;
    int status = 0;         // 0 without an answer
    QByteArray contentType; // in small letters and without parameters: "image/png"
    QByteArray body;
    QString error; // for people: why there is no answer

    bool ok() const { return status == 200; }
};

// Asks over a connection of its own.
HttpReply httpFetch(const HttpRequest &request);

// Keeps its connections open from one request to the next. For one thread at a time.
class HttpSession {
public:
    HttpSession();
    ~HttpSession();
    HttpReply fetch(const HttpRequest &request);

private:
    std::unique_ptr<Transfer> transfer;
};

// For tests with servers of their own: all later requests trust this certificate (PEM), too.
void httpTrustAuthority(const QByteArray &certificate);
